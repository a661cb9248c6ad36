#pragma once

#include <cstdio>
#include <gtest/gtest.h>
#include <string>
#include <sys/wait.h>

// What the shell's command prints, errors included. It must end with that status.
inline std::string OutputOf(const std::string& command, int status = 0)
{
	FILE* pipe = popen(("{ " + command + "; } 2>&1").c_str(), "r");
	std::string text;
	for (int letter; (letter = std::fgetc(pipe)) != EOF;)
		text += static_cast<char>(letter);
	EXPECT_EQ(pclose(pipe), W_EXITCODE(status, 0)) << command << ": " << text;
	return text;
}
