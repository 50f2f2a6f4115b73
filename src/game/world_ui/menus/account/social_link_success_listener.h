#pragma once

namespace world_ui {

// The screen from which the player went to sign in.
class ISocialLinkSuccessListener {
public:
    virtual ~ISocialLinkSuccessListener() = default;

    // The player is back. After a full sign-in the account may be another one.
    virtual void OnSocialLinkSuccessPopupDismissed(bool wasFullSignIn) = 0;
};

}  // namespace world_ui
