/*
 * Opening activates the page before its own OnOpen runs, and only then gives out the focus.
 */
#include "account_management/panels/panel.h"

#include "account_management/typed_input.h"

namespace AccountScreens {

AccountManagement& IAccountManagementPanel::Controller() const
{
	return *Ref<AccountManagement>(Object().FindAbove<AccountManagement>());
}

void IAccountManagementPanel::Open()
{
	Object().SetActive(true);
	OnOpen();
	// OnOpen may have closed the page again, and then no field should take the focus.
	if (auto* fields = Object().GetComponent<TabInputField>(); fields && IsOpen())
		fields->SelectFirst();
}

void IAccountManagementPanel::SubmitWith(AsyncButton& button, std::vector<Ref<InputField>> fields)
{
	for (InputField* field : fields) {
		// Each listener keeps its own copy of the list, which is still needed when Enter is
		// pressed later.
		Listen(field->onSubmit, [&button, fields] {
			const auto missing = std::ranges::find_if(
				fields, [](const InputField* other) { return other->IsRunning() && other->GetText().empty(); });
			if (missing == fields.end())
				button.Click();
			else
				(*missing)->Select();
		});
	}
}

} // namespace AccountScreens
