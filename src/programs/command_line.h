#pragma once

#include <CLI/CLI.hpp>
#include <fmt/format.h>

// The options of a program, and how it ends: with what its work returns, with 1 after a failure, and with 2 when it was called
// wrongly. The work may still find that out, and throws a CLI::ValidationError.
class CommandLine : public CLI::App {
public:
	CommandLine(const std::string& program, const std::string& description) : App(description, program)
	{
		constexpr int kWidthOfNames = 26;
		formatter(std::make_shared<Formatter>());
		get_formatter()->column_width(kWidthOfNames);
		option_defaults()->take_last();
		set_help_flag("-h,--help", "Show this.");
	}

	int Run(int count, char** arguments, const std::function<int()>& work)
	try {
		parse(count, arguments);
		return work();
	} catch (const CLI::CallForHelp&) {
		fmt::print("{}", help());
		return 0;
	} catch (const CLI::ParseError& error) {
		std::fputs(fmt::format("{}: {}\nTry --help.\n", get_name(), error.what()).c_str(), stderr);
		return 2;
	} catch (const std::exception& error) {
		std::fputs(fmt::format("{}: {}\n", get_name(), error.what()).c_str(), stderr);
		return 1;
	}

private:
	// Names an option's value by its option_text, and leaves it to the descriptions to tell what goes with what.
	struct Formatter : CLI::Formatter {
		std::string make_option_opts(const CLI::Option* option) const override
		{
			const std::string& value = option->get_option_text();
			return (value.empty() ? "" : ' ' + value) + (option->get_required() ? " (needed)" : "");
		}
	};
};
