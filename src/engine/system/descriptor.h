#pragma once

#include <string>
#include <utility>

// Owns an open file or socket.
class Descriptor {
public:
	explicit Descriptor(int number = -1) : number(number) {}
	Descriptor(Descriptor&& other) noexcept : number(std::exchange(other.number, -1)) {}
	Descriptor& operator=(Descriptor other) noexcept
	{
		std::swap(number, other.number);
		return *this;
	}
	~Descriptor() { Close(); }

	int Number() const { return number; }
	bool IsOpen() const { return number >= 0; }

	// False, with errno set, when the system reports a failure that it had put off.
	bool Close();

private:
	int number;
};

// Throws a std::system_error for errno: "<what>: No such file or directory".
[[noreturn]] void ThrowSystemError(const std::string& what);
