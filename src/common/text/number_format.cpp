/*
 * Writes numbers as text by a format and a culture. A number first becomes a Decimal, a string of
 * digits with a position for the point, and scaling, rounding and padding then work on those
 * digits and not on binary fractions. F, N and P are turned into pictures, so they share the
 * parsing and output of Picture with custom formats, while G, D and X have paths of their own.
 */
#include "common/text/number_format.h"

#include "common/basics/strings.h"
#include "common/text/format.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <utility>

namespace {

// A number as decimal digits, so that rounding sees 2.675 as a reader does and not as 2.67499...
struct Decimal {
	// The sign is cut from the text and the number is not negated, as the least int64_t has no
	// positive counterpart. 1200 becomes the digits "12" with point 4.
	static Decimal Of(int64_t number)
	{
		const std::string text = std::to_string(number).substr(number < 0);
		return Decimal{number < 0, text, static_cast<int>(text.size()), 19}.Trimmed();
	}

	// With 15 digits, 2.675 is printed as "2.67500000000000e+00". Without the dot and the zeros at
	// the end this leaves "2675", and the exponent plus one is the point.
	static Decimal Of(double number, int precision)
	{
		const auto parts = Strings::Split(fmt::format("{:.{}e}", std::abs(number), precision - 1), 'e');
		return Decimal{number < 0, Strings::Replace(parts[0], ".", ""), std::stoi(parts[1]) + 1, precision}.Trimmed();
	}

	// Halves go away from zero, and what rounds to zero loses its sign.
	Decimal Rounded(int decimals) const
	{
		// The number of digits that stay. It is negative for 0.0004 with 2 decimals (-3 + 2),
		// where DigitAt gives '0' and the result is zero.
		const int kept = point + decimals;
		if (kept >= std::ssize(digits))
			return *this;

		Decimal result = {negative, digits.substr(0, std::max(kept, 0)), point, precision};
		if (DigitAt(kept) < '5')
			return result.Trimmed();

		// Rounding up turns 9s at the end into zeros, which are not stored, and raises the digit
		// before them: 1.995 with 2 decimals goes from "199" to "2". If no digit is left, as for
		// 9.99 with 1 decimal, the result is a single 1 one place higher, which is 10.
		result.digits.erase(result.digits.find_last_not_of('9') + 1);
		if (result.IsZero())
			return {negative, "1", point + 1, precision};
		result.digits.back()++;
		return result;
	}

	Decimal TimesTenTo(int power) const { return Decimal{negative, digits, point + power, precision}.Trimmed(); }

	Decimal Trimmed()
	{
		// If there are only zeros, the search gives npos, and npos + 1 is 0, so everything is
		// erased. Zero thus has one form, without a sign and with point 0.
		digits.erase(digits.find_last_not_of('0') + 1);
		return IsZero() ? Decimal{.precision = precision} : *this;
	}

	bool IsZero() const { return digits.empty(); }
	char DigitAt(int index) const { return index >= 0 && index < std::ssize(digits) ? digits[index] : '0'; }
	// Places without a stored digit read as '0': 5 with a least length of 2 runs from -1 to 1 and
	// gives "05".
	std::string Whole(int leastLength) const { return Digits(std::min(point - leastLength, 0), point); }
	// For 0.05 the point is -1, so the digits from -1 to 1 give "05".
	std::string Fraction(int leastLength) const { return Digits(point, std::max<int>(point + leastLength, digits.size())); }

	std::string Digits(int from, int to) const
	{
		std::string text;
		for (int index = from; index < to; index++)
			text += DigitAt(index);
		return text;
	}

	bool negative = false;

	// Without zeros at either end.
	std::string digits;

	// How many digits stand before the decimal point.
	int point = 0;

	// How many digits the number's type holds.
	int precision = 0;
};

// A format such as "#,0.00 %": digit places, and texts that stand between them.
struct Picture {
	explicit Picture(std::string_view format, const CultureInfo& culture)
	{
		for (size_t at = 0; at < format.size(); at++) {
			const char letter = format[at];
			if (letter == '0' || letter == '#') {
				AddPlace(letter == '0');
			} else if (letter == '.') {
				afterPoint = true;
			} else if (letter == ',') {
				// A comma counts only after a whole place and before the point. The next whole
				// place makes it a grouping comma; if none follows, it scales, so "0,.0" shows
				// 1234 as "1.2".
				openCommas += !afterPoint && wholePlaces > 0;
			} else if (letter == '%') {
				power += 2;
				CurrentText() += culture.percentSymbol;
			} else if (letter == '\'' || letter == '"') {
				// A quote that is not closed runs to the end of the format.
				const size_t end = std::min(format.find(letter, at + 1), format.size());
				CurrentText() += format.substr(at + 1, end - at - 1);
				at = end;
			} else {
				CurrentText() += format.substr(letter == '\\' ? ++at : at, 1);
			}
		}

		// Commas that no digit follows divide by a thousand.
		power -= 3 * openCommas;
	}

	// Scales before it rounds: 0.125 in "0%" is rounded as 12.5 and gives 13.
	Decimal Fit(const Decimal& number) const { return number.TimesTenTo(power).Rounded(fractionPlaces); }

	// Without a sign.
	std::string Show(const Decimal& fitted, const CultureInfo& culture) const
	{
		const std::string whole = fitted.Whole(leastWhole);
		const int length = std::ssize(whole);
		std::string text = wholeTexts[0];
		// Here left is the number of whole places to the right of the current one. Digits beyond
		// the picture's places come before those places, so "00-00" shows 12345 as "123-45".
		for (int left = std::max(length, wholePlaces) - 1; left >= 0; left--) {
			if (left < length)
				text += whole[length - 1 - left] + (grouped && left > 0 && left % 3 == 0 ? culture.groupSeparator : "");
			if (left < wholePlaces)
				text += wholeTexts[wholePlaces - left];
		}

		const std::string fraction = fitted.Fraction(leastFraction);
		text += (fraction.empty() ? "" : culture.decimalSeparator) + fractionTexts[0];
		// A place without a digit adds nothing, but the text after it is still written.
		for (int place = 0; place < fractionPlaces; place++)
			text += fraction.substr(std::min<size_t>(place, fraction.size()), 1) + fractionTexts[place + 1];
		return text;
	}

	bool HasPlaces() const { return wholePlaces > 0 || afterPoint; }

	void AddPlace(bool required)
	{
		if (afterPoint) {
			fractionPlaces++;
			leastFraction = required ? fractionPlaces : leastFraction;
			fractionTexts.emplace_back();
		} else {
			wholePlaces++;
			// From the first '0' on, each whole place must be filled, so "#0#" shows at least two
			// digits. After the point, the last '0' decides.
			leastWhole += required || leastWhole > 0;
			grouped |= std::exchange(openCommas, 0) > 0;
			wholeTexts.emplace_back();
		}
	}

	std::string& CurrentText() { return afterPoint ? fractionTexts.back() : wholeTexts.back(); }

	// What stands before the first place, then what follows each place.
	std::vector<std::string> wholeTexts = {""};
	std::vector<std::string> fractionTexts = {""};
	int wholePlaces = 0;
	int fractionPlaces = 0;
	int leastWhole = 0;
	int leastFraction = 0;
	int power = 0;
	int openCommas = 0;
	bool grouped = false;
	bool afterPoint = false;
};

std::string Sign(const Decimal& number, const CultureInfo& culture)
{
	return number.negative ? culture.negativeSign : "";
}

// Up to three pictures with semicolons between them: for positive numbers, negative ones and zero.
std::string FormatPictures(const Decimal& number, std::string_view format, const CultureInfo& culture)
{
	auto sections = Strings::Split(format, ';');
	sections.resize(3);
	const bool hasOwnSign = number.negative && !sections[1].empty();

	Picture picture(sections[hasOwnSign], culture);
	const Decimal fitted = picture.Fit(number);
	// What rounds to zero takes the third picture, or else the first: -0.4 in "+0;-0;0" gives "0"
	// and not "-0".
	if (fitted.IsZero())
		picture = Picture(sections[sections[2].empty() ? 0 : 2], culture);
	const std::string text = picture.HasPlaces() ? picture.Show(fitted, culture) : picture.wholeTexts[0];
	return hasOwnSign ? text : Sign(fitted, culture) + text;
}

std::string FormatGeneral(const Decimal& exact, int precision, const CultureInfo& culture)
{
	// Leaves at most precision significant digits. 1234567 with G3 keeps "123", and as its point 7
	// is more than 3, it shows as "1.23E+06". 0.0001 has point -3 and stays plain, while 0.00001
	// becomes "1E-05".
	const Decimal number = exact.Rounded(precision - exact.point);
	const bool scientific = number.point > precision || number.point < -3;
	const int exponent = scientific ? number.point - 1 : 0;

	const Decimal shown = number.TimesTenTo(-exponent);
	const std::string fraction = shown.Fraction(0);
	return Sign(shown, culture) + shown.Whole(1) + (fraction.empty() ? "" : culture.decimalSeparator + fraction) +
		(scientific ? fmt::format("E{:+03}", exponent) : "");
}

// A letter with an optional precision, such as "N0".
struct StandardFormat {
	static std::optional<StandardFormat> Parse(std::string_view format)
	{
		if (format.empty())
			return StandardFormat{'G', std::nullopt};
		// std::isalpha is undefined for negative values, which bytes of UTF-8 can be where char is
		// signed.
		const auto letter = static_cast<unsigned char>(format[0]);
		// Any letter with up to two digits passes here, even one that names no format;
		// FormatDecimal throws for those.
		if (!std::isalpha(letter) || format.size() > 3 || format.find_first_not_of("0123456789", 1) != format.npos)
			return std::nullopt;
		return StandardFormat{static_cast<char>(std::toupper(letter)), Strings::Parse<int>(format.substr(1))};
	}

	char letter;
	std::optional<int> precision;
};

std::string FormatDecimal(const Decimal& number, std::string_view format, const CultureInfo& culture)
{
	const auto standard = StandardFormat::Parse(format);
	if (!standard)
		return FormatPictures(number, format, culture);

	// A precision of 0 leaves a picture that ends in its point, "0.", which shows no separator
	// because the fraction is empty.
	const std::string decimals(standard->precision.value_or(2), '0');
	switch (standard->letter) {
	case 'F':
		return FormatPictures(number, "0." + decimals, culture);
	case 'N':
		return FormatPictures(number, "#,0." + decimals, culture);
	case 'P':
		return FormatPictures(number, Strings::Replace(culture.percentPattern, "n", "#,0." + decimals), culture);
	case 'G':
		// G0 counts as G without a precision, and then the number's type decides.
		return FormatGeneral(number, standard->precision > 0 ? *standard->precision : number.precision, culture);
	default:
		throw FormatException(fmt::format("'{}' is no format for this number", format));
	}
}

std::string FormatReal(double number, int precision, std::string_view format, const CultureInfo& culture)
{
	// These have no digits or exponent for Decimal::Of to split, so they are handled first and
	// ignore the format.
	if (std::isnan(number))
		return "NaN";
	if (std::isinf(number))
		return number < 0 ? "-Infinity" : "Infinity";
	return FormatDecimal(Decimal::Of(number, precision), format, culture);
}

} // namespace

std::string FormatNumber(int64_t number, std::string_view format, const CultureInfo& culture)
{
	const Decimal decimal = Decimal::Of(number);
	if (const auto standard = StandardFormat::Parse(format)) {
		// At least one digit, or D0 would show zero as an empty text.
		const int width = std::max(standard->precision.value_or(1), 1);
		if (standard->letter == 'D')
			return Sign(decimal, culture) + decimal.Whole(width);
		// Negative numbers show their two's complement: -1 gives sixteen Fs.
		if (standard->letter == 'X')
			return fmt::format(fmt::runtime(format[0] == 'X' ? "{:0{}X}" : "{:0{}x}"), static_cast<uint64_t>(number), width);
	}
	return FormatDecimal(decimal, format, culture);
}

std::string FormatNumber(float number, std::string_view format, const CultureInfo& culture)
{
	// Seven digits hide what widening to double brings to light: 0.1f shows as "0.1" and not as
	// "0.100000001".
	return FormatReal(number, 7, format, culture);
}

std::string FormatNumber(double number, std::string_view format, const CultureInfo& culture)
{
	// Fifteen digits hide the error of binary fractions: 0.1 + 0.2 shows as "0.3".
	return FormatReal(number, 15, format, culture);
}
