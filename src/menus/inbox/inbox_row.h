#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "menus/inbox/mail.h"

// The line of a letter or of a gift. The inbox answers its buttons.
class InboxRow : public Component {
public:
	void Refresh(const ZuvPlayer& player);

	Mail mail;

	Ref<QM_TextUI> flavourTxt;
	Ref<QM_TextUI> date;
	Ref<SceneObject> notificationPip;
	Ref<Image> icon;
	Sprite letterIcon;
	Sprite giftIcon;

	Ref<Button> readBtn;
	Ref<Button> claimBtn;
	Ref<SceneObject> claimedNote;
	Ref<Button> binBtn;

	FIELDS(flavourTxt, date, notificationPip, icon, letterIcon, giftIcon, readBtn, claimBtn, claimedNote, binBtn)
};
