/*
 * Gives up the number before closing, so repeated calls do nothing; throws errno as an exception.
 */
#include "engine/system/descriptor.h"

#include <system_error>
#include <unistd.h>

bool Descriptor::Close()
{
	return !IsOpen() || close(std::exchange(number, -1)) == 0;
}

void ThrowSystemError(const std::string& what)
{
	throw std::system_error(errno, std::generic_category(), what);
}
