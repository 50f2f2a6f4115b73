/*
 * Works out costs and progress from the event's content and the save, and changes the save when a
 * cover is paid for or a picture is completed. The save holds just the number of completed
 * pictures and the removed covers of the current one, so totals are computed by treating each
 * earlier picture as fully revealed.
 */
#include "game/events/picture_reveal/picture_reveal_modules.h"

#include "kit/foundation/log_utils.h"

namespace events {

const PictureRevealPictureData& PictureRevealModule::TryGetPictureDataForIndex(int pictureIndex) const {
    if (pictureIndex < 0 || pictureIndex >= MaxPictureIndex())
        foundation::LogUtils::ErrorLog("PictureRevealModule pictureIndex out of range");
    return m_eventPayload.Pictures[pictureIndex];
}

int PictureRevealModule::TryGetRevealCostForCoverInPicture(int pictureIndex, int coverIndex) const {
    const PictureRevealPictureData& picture = TryGetPictureDataForIndex(pictureIndex);
    if (coverIndex < 0 || coverIndex >= picture.TotalCovers())
        foundation::LogUtils::ErrorLog("PictureRevealModule coverIndex out of range");
    return GetRevealCostForCoverIndexInPicture(coverIndex, picture);
}

// The list of costs may be shorter than the number of covers. With 3 costs, cover 4 is charged the
// default of 1 and a warning is logged.
int PictureRevealModule::GetRevealCostForCoverIndexInPicture(int coverIndex, const PictureRevealPictureData& pictureData) {
    if (coverIndex < pictureData.RevealCosts.Count()) return pictureData.RevealCosts[coverIndex];
    foundation::LogUtils::WarningLog(
        fmt::format("PictureRevealModule coverIndex exceeds RevealCosts length, using {} as a default", k_defaultRevealCost));
    return k_defaultRevealCost;
}

bool PictureRevealModule::CanAnyCoverBeRevealedForCurrentPicture() const {
    // Has to come first: with all pictures complete the current index is one past the last
    // picture.
    if (AreAllPicturesRevealed()) return false;
    const PictureRevealPictureData& picture = TryGetPictureDataForIndex(CurrentPictureIndex());
    const int tokens = m_currencyHandler.GetEventCurrency();
    for (int cover = 0; cover < picture.TotalCovers(); ++cover) {
        // With 3 tokens and remaining covers at 5 and 3, the second one gives true. A cover that
        // costs 0 counts even without tokens.
        if (!IsCoverRevealedForCurrentPicture(cover) && GetRevealCostForCoverIndexInPicture(cover, picture) <= tokens) return true;
    }
    return false;
}

bool PictureRevealModule::TrySpendCurrencyToRevealCover(int pictureIndex, int coverIndex) {
    const int cost = TryGetRevealCostForCoverInPicture(pictureIndex, coverIndex);
    // Checked before anything is changed, so a refusal leaves both the save and the tokens as they
    // were.
    if (m_currencyHandler.GetEventCurrency() < cost) return false;
    if (!SaveData().CurrentCoversRevealed.Add(coverIndex)) {
        foundation::LogUtils::ErrorLog(fmt::format("Index {} already revealed for picture {}!", coverIndex, pictureIndex));
    }
    m_currencyHandler.DeductEventCurrency(cost);
    return true;
}

void PictureRevealModule::CompleteCurrentPicture() {
    // Set from CurrentPictureIndex rather than incremented, so a damaged negative number is
    // repaired: -3 counts as 0 and becomes 1.
    SaveData().CompletedPictures = CurrentPictureIndex() + 1;
    // The cover indices belong to one picture. If they stayed, the next picture would start with
    // the same covers gone.
    SaveData().CurrentCoversRevealed.Clear();
}

int PictureRevealModule::ProgressInCurrentImage() const {
    // Completing the last picture has cleared the covers, so the goal is returned to keep the
    // progress full instead of 0.
    return AreAllPicturesRevealed() ? GoalForCurrentImage() : SaveData().CurrentCoversRevealed.Count();
}

int PictureRevealModule::GoalForCurrentImage() const {
    return TryGetPictureDataForIndex(std::min(CurrentPictureIndex(), MaxPictureIndex() - 1)).TotalCovers();
}

int PictureRevealModule::CoversOfFirst(int pictures) const {
    int covers = 0;
    for (int i = 0; i < pictures; ++i) covers += m_eventPayload.Pictures[i].TotalCovers();
    return covers;
}

int PictureRevealModule::TotalRevealedCoversForAllPictures() const {
    // With pictures of 4 and 6 covers, one complete and 2 covers gone, this gives 4 + 2 = 6.
    // Without the first case a finished event would count the last picture twice, 16 instead of
    // 10.
    return AreAllPicturesRevealed() ? TotalCoversForAllPictures() : CoversOfFirst(CurrentPictureIndex()) + ProgressInCurrentImage();
}

// Derived from the content's present costs, not from recorded payments. A completed picture with
// costs 2 and 3 plus one removed cover at 4 gives 9. The sum stays at its limit instead of
// overflowing.
int PictureRevealModule::TotalCurrencySpent() const {
    int spent = 0;
    for (int i = 0; i < MaxPictureIndex() && i <= CurrentPictureIndex(); ++i) {
        const PictureRevealPictureData& picture = m_eventPayload.Pictures[i];
        for (int cover = 0; cover < picture.TotalCovers(); ++cover) {
            if (i < CurrentPictureIndex() || IsCoverRevealedForCurrentPicture(cover)) {
                spent = engine::SaturatedSum(spent, GetRevealCostForCoverIndexInPicture(cover, picture));
            }
        }
    }
    return spent;
}

}  // namespace events
