#include "vessa/deployment.h"
#include "vessa/utils/texture_material.h"

#include <gtest/gtest.h>

using namespace Vessa;
using namespace Vessa::TextureMaterial;

TEST(Scrambler, IsExactToTheByteAndNoticesDamage)
{
	Deployment::Current().scrambler = {.baseOffset = 37, .period = 11};
	EXPECT_EQ(change("123456789"), "RIZUVOee37352dVXZ\\^`bdf");
	EXPECT_EQ(change(""), "RIZUVO00000000");
	EXPECT_EQ(change(std::string(13, '\xFF')).substr(14), "$%&'()*+,-.$%");
	EXPECT_EQ(Change(change("größer € ~")), "größer € ~");

	for (const char* damaged : {"RIZUVOEE37352DVXZ\\^`bdf", "RIZUVOee37352dVXZ\\^`bdg", "RIZUVAee37352dVXZ\\^`bdf", "RIZUVO0"})
		EXPECT_THROW(Change(damaged), ScrambleError) << damaged;
	EXPECT_EQ(Change("RIZUVO00000000V", false), "1");
	EXPECT_FALSE(MayChange("RIZUVO"));
	EXPECT_TRUE(MayChange("RIZUVO0"));
}

TEST(Addresses, APathReplacesTheBasesOwnAndCannotLeaveIt)
{
	EXPECT_EQ(WithPath("https://host:1/storage/static", "/a b/c?d#e"), "https://host:1/a%20b/c%3Fd%23e");
	EXPECT_EQ(WithPath("https://host", "a"), "https://host/a");
	EXPECT_THROW(WithPath("https://host", "/a/../b"), std::invalid_argument);
}
