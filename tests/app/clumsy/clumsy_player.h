#pragma once

#include "app/clumsy/promises.h"
#include "engine/base/random.h"
#include "event_journey.h"

namespace clumsy {

// A player who presses whatever there is, often twice, on a phone and a tablet that play one account. Meanwhile the network, the
// servers, the clocks and the batteries do what they like. All chance comes from one seed, so the seed repeats his story.
class ClumsyPlayer : public EventJourney {
protected:
    explicit ClumsyPlayer(int seed);

    // Begins somewhere in the game, with an account that has something of everything.
    void BeginSomewhere();
    // Plays until the battery is empty. From every fourth screen that is new to him, the player looks for a way back at once.
    void PlayForAWhile();
    // Ends all troubles. Fails if the player then finds no way to go on playing.
    testing::AssertionResult FindBack();
    void ComeBackToEveryDevice();

    void BeginWithAnAccount();
    void Take(const TempFolder& device);
    void PressAButton();
    // Takes one of the cards that can be picked and are no buttons, such as a scratch card's slots; false when there are none.
    bool TryTakeACard();
    void HastenTheLevel();
    void Tap(glm::vec2 place);
    void RunFrames(int frames);
    // Writes an action into the diary, which goes to the console when CLUMSY_DIARY is set.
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

    // What the player does.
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

    // What happens to the player.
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
    bool m_mayDelete = false;  // whether the player may delete his account
    bool m_mayFill = false;    // whether the player's devices may run out of room
    bool m_mayInstallAnew = false;
    std::map<std::string, int> m_presses;  // how often the player has pressed each button, by screen and button
    std::set<std::string> m_screens;       // the screens that the player has seen
    std::string m_lastScreen;
    std::size_t m_notedErrors = 0;
    int m_framesUntilCount = 0;
    std::map<std::string, int> m_calls;  // the number of calls to the servers when they were last counted
};

}  // namespace clumsy
