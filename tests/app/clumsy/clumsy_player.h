#pragma once

#include "app/clumsy/promises.h"
#include "engine/base/random.h"
#include "event_journey.h"

namespace clumsy {

// He presses whatever there is, often twice, on a phone and a tablet that play one account. Meanwhile the network, the
// servers, the clocks and the batteries do what they like. All chance comes from one seed, so the seed repeats his story.
class ClumsyPlayer : public EventJourney {
protected:
    explicit ClumsyPlayer(int seed);

    // Somewhere in the game, with something of everything.
    void BeginSomewhere();
    // Until the battery is out. From every fourth screen that he hasn't seen before he looks for a way back at once.
    void PlayForAWhile();
    // Nothing troubles him any more, and he looks for a way to go on playing.
    testing::AssertionResult FindBack();
    void ComeBackToEveryDevice();

    void BeginWithAnAccount();
    void Take(const TempFolder& device);
    void PressAButton();
    // Of those that lie there to be picked and are no buttons, such as a scratch card's slots; false when there are none.
    bool TryTakeACard();
    void HastenTheLevel();
    void Tap(glm::vec2 place);
    void RunFrames(int frames);
    // On the console, when CLUMSY_DIARY is set.
    void Note(const std::string& deed);
    int Draw(int end) { return m_chance.Int(end); }

    engine::Random m_chance;
    Promises m_promises;

private:
    struct Habit {
        int weight;
        void (ClumsyPlayer::*act)();
    };
    static const std::vector<Habit> k_habits;

    // What he does.
    void WriteSomething();
    void PressWithoutLooking();
    void PressWithBothThumbs();
    void Swipe();
    void Drag();
    void GoBack();
    void CloseTooEarly();
    void Watch() { RunFrames(Draw(90)); }
    void LookAway();
    void FoldOrUnfold();
    void FollowALink();
    void ChangeWhoPlays();
    void LookAtTheOtherDevice();
    void InstallAnew();

    // What befalls him.
    void LoseOrFindTheNetwork();
    void TroubleTheServers();
    void EndTheTrouble();
    void TroubleTheStore();
    void FillTheDevice();
    void GetTickets();
    void GetTrade();
    void Travel();
    void MissEvents();
    void GetMoreOrLessTime();
    void GetOtherSettings();

    void TakeADevice();
    const char* DeviceName() const { return m_device == &phone ? "phone" : "tablet"; }
    bool CanPlayOn();
    void ExpectNoCallWithoutEnd();
    testing::AssertionResult SeesWhatHeHas();

    const TempFolder m_tablet;
    const TempFolder* m_device = nullptr;
    std::vector<std::string> m_fillings;
    bool m_mayDelete = false;  // his account
    bool m_mayFill = false;    // his devices
    bool m_mayInstallAnew = false;
    std::map<std::string, int> m_presses;  // by screen and button
    std::set<std::string> m_screens;       // that he has been on
    std::string m_lastScreen;
    std::size_t m_notedErrors = 0;
    int m_framesUntilCount = 0;
    std::map<std::string, int> m_calls;  // of the servers, as last counted
};

}  // namespace clumsy
