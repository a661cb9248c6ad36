#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/scene/templates.h"

// The behaviour of the templates in "kit/". docs/menus.md shows them in use.

struct CurrencyObject;

// Closes the Menu above it when its Button is pressed.
class BackButton : public Component {
protected:
	void OnCreate() override;
};

// The badge on a button: a count, or a mark for something new.
class NotificationPip : public Component {
public:
	void Show(std::string message);
	void Show() { Object().SetActive(true); }
	void Hide() { Object().SetActive(false); }

	// Hides it for none.
	void ShowCount(int64_t count);

	Ref<QM_TextUI> text;

	FIELDS(text)
};

// Fills its object's children with copies of one row, which lies inactive among them or anywhere else.
class ItemList : public Component {
public:
	void Clear();
	SceneObject& Add();

	template <class T>
	T& Add()
	{
		return *Ref<T>(Add().GetComponent<T>());
	}

	const std::vector<Ref<SceneObject>>& Rows() const { return rows; }

	Ref<SceneObject> row;

	// Shown while there are no rows.
	Ref<SceneObject> emptyNote;

	FIELDS(row, Optional(emptyNote))

private:
	std::vector<Ref<SceneObject>> rows;
};

// A bar with its numbers. The first value is shown at once, and it glides to later ones.
class ProgressBar : public Component {
public:
	// "3/5". The bar is empty when nothing is needed.
	void Show(int64_t reached, int64_t needed);
	void Show(float fraction, std::string text);

	// For whoever moves it frame by frame.
	void ShowAtOnce(float fraction, std::string text);

	Ref<Image> fill;
	Ref<QM_TextUI> value;

	FIELDS(fill, value)

protected:
	void OnUpdate() override;

private:
	std::optional<float> target;
};

// An amount of a currency.
class Price : public Component {
public:
	enum class Means { Enough, TooLittle };

	void Show(const CurrencyObject& currency, int64_t cost, Means means = Means::Enough);

	Ref<Image> icon;
	Ref<QM_TextUI> amount;

	FIELDS(icon, amount)
};

// Keeps its object's QM_TextUI saying how long it is until a moment of the game's clock.
class Countdown : public Component {
public:
	using Wording = std::function<std::string(TimeSpan left)>;

	// Without a wording it reads "01:02:03".
	void Start(DateTime until, Wording newWording = {});
	void Stop() { end.reset(); }

	Event<> onEnded;

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	std::optional<DateTime> end;
	Wording wording;
	std::optional<int64_t> shownSeconds;
};
