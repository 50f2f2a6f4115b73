#include <gmock/gmock.h>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/draw/image.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"
#include "temp_folder.h"
#include "test_files.h"

namespace presentation {
namespace {

using CardState = CardPickerEntryView::StateEnum;
using PickerState = ICardPickerView::StateEnum;

// A picker of three cards; the second wrong one loses.
class Picker : public CardPickerView {
public:
    Picker(CardPickerMono& mono, const EntryList& cards) : CardPickerView(mono, cards) {
        for (CardPickerEntryView* card : cards) {
            card->StateChanging.Add(this, &Picker::OnChanging);
            card->StateChanged.Add(this, &Picker::OnChanged);
        }
    }
    using CardPickerView::CurrentNumberPicked;

    std::vector<std::string> seen;

protected:
    void OnCardEnteringRevealingState(CardPickerEntryView& card) override {
        CardPickerView::OnCardEnteringRevealingState(card);
        if (CurrentState() == PickerState::Normal && CurrentNumberPicked() == 2) ChangeState(PickerState::Losing);
    }
    void OnStateChanged(PickerState state) override {
        seen.push_back("game " + engine::EnumName(state));
        CardPickerView::OnStateChanged(state);
    }

private:
    void Note(const char* what, CardPickerEntryView& card, CardState state) {
        seen.push_back(std::to_string(Entries().IndexOf(&card)) + what + engine::EnumName(state));
    }
    void OnChanging(CardPickerEntryView& card, CardState state) { Note(" becomes ", card, state); }
    void OnChanged(CardPickerEntryView& card) { Note(" is ", card, card.CurrentState()); }
};

class CardPickerTest : public testing::Test {
protected:
    CardPickerTest() {
        engine.GetAssets().AddSource(
            std::make_unique<TestFiles>(std::map<std::string, std::string>{{"Cards.json", R"({"Type": "Template", "Data": {
            "Rect": {}, "Components": [{"Type": "CardPickerMono", "Data": {"Entries": [{"Type": "CardPickerEntryView", "Data": {"Mono": "A:CardPickerEntryMono"}},
                {"Type": "CardPickerEntryView", "Data": {"Mono": "B:CardPickerEntryMono"}}, {"Type": "CardPickerEntryView", "Data": {"Mono": "C:CardPickerEntryMono"}}]}}], "Children": [
            {"Template": "Hud/Card", "Name": "A", "Set": {":CardPickerEntryMono.ParentPickerMono": ":CardPickerMono"}},
            {"Template": "Hud/Card", "Name": "B", "Set": {":CardPickerEntryMono.ParentPickerMono": ":CardPickerMono", ":CardPickerEntryMono.Animation": null}},
            {"Template": "Hud/Card", "Name": "C", "Set": {":CardPickerEntryMono.ParentPickerMono": ":CardPickerMono", ":CardPickerEntryMono.RevealAnimationName": "None"}}]}})"}}));
        object = &engine.GetStage().Create(*engine.GetAssets().Load<engine::Template>("Cards"));
        mono = object->Find<CardPickerMono>().Get();
        CardPickerView::EntryList cards;
        for (const auto& card : mono->Entries()) cards.Add(card.get());
        picker = std::make_unique<Picker>(*mono, cards);
    }

    CardPickerInputReceiverMono& Card(int card) {
        return *object->Children()[static_cast<std::size_t>(card)]->Find<CardPickerInputReceiverMono>();
    }
    void Press(int card) { Card(card).OnPointerDown({}); }
    void Second() {
        for (int i = 0; i < 60; ++i) engine.RunFrame(1 / 60.f);
    }
    CardState StateOf(std::size_t card) const { return mono->Entries()[card]->CurrentState(); }
    bool IsFaceUp(const char* card) const { return object->FindChild(std::string(card) + "/Turn/Front")->IsActive(); }

    TempFolder folder;
    engine::Engine engine{{.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true}};
    engine::SceneObject* object = nullptr;
    CardPickerMono* mono = nullptr;
    std::unique_ptr<Picker> picker;
};

TEST_F(CardPickerTest, ALostGameTurnsTheOtherCardsOver) {
    Press(0);
    EXPECT_EQ(StateOf(0), CardState::Revealing);
    Second();
    EXPECT_TRUE(IsFaceUp("A"));
    Press(0);
    EXPECT_EQ(picker->CurrentNumberPicked(), 1);
    Press(1);  // a card without clips turns at once
    EXPECT_THAT(picker->seen,
                testing::ElementsAre("0 becomes Revealing", "0 is Revealing", "0 becomes Revealed", "0 is Revealed", "game Losing",
                                     "1 becomes Revealing", "1 is Revealing", "1 becomes Revealed", "2 becomes Revealing", "2 is Revealing",
                                     "2 becomes Revealed", "2 is Revealed", "game Lost", "1 is Revealed"));
    EXPECT_FALSE(mono->Interactable());
    EXPECT_EQ(picker->CurrentNumberPicked(), 3);
}

TEST_F(CardPickerTest, NoCardCanBePickedWhileAnotherDecides) {
    struct Ear : engine::Living {
        void Hear() { ++clicks; }
        int clicks = 0;
    } ear;
    Card(0).Picked.Add(&ear, &Ear::Hear);
    picker->ChangeState(PickerState::Winning);
    Press(0);
    EXPECT_EQ(StateOf(0), CardState::Normal);
    EXPECT_EQ(ear.clicks, 0);
    picker->Reset();
    Press(0);
    EXPECT_EQ(StateOf(0), CardState::Revealing);
    Second();
    Press(0);
    EXPECT_EQ(ear.clicks, 1) << "an open card must not be pressed again";
}

TEST_F(CardPickerTest, ACardThatIsResetWhileItTurnsStaysFaceDown) {
    Press(0);
    for (int i = 0; i < 20; ++i) engine.RunFrame(1 / 60.f);
    EXPECT_TRUE(IsFaceUp("A"));
    picker->Reset();
    EXPECT_FALSE(IsFaceUp("A"));
    Second();
    EXPECT_FALSE(IsFaceUp("A"));
    EXPECT_EQ(StateOf(0), CardState::Normal);
    EXPECT_EQ(picker->CurrentNumberPicked(), 0);

    Press(0);
    Second();
    EXPECT_EQ(StateOf(0), CardState::Revealed);
}

TEST_F(CardPickerTest, ACardCanLieOpenFromTheStart) {
    mono->Entries()[0]->RevealImmediate();
    EXPECT_TRUE(IsFaceUp("A"));
    EXPECT_TRUE(picker->IsRevealed(0));
    EXPECT_EQ(picker->CurrentNumberPicked(), 0);
}

TEST_F(CardPickerTest, FeaturesKeepTheirOwnThingsWithACard) {
    struct Index : ICardPickerEntryPackage {
        int index = 7;
    };
    struct Other : ICardPickerEntryPackage {};
    CardPickerEntryView& card = *mono->Entries()[0];
    EXPECT_FALSE(card.TryGetPackage<Index>());
    card.SetPackage(std::make_shared<Index>());
    EXPECT_EQ(card.TryGetPackage<Index>()->index, 7);
    EXPECT_FALSE(card.TryGetPackage<Other>());
}

}  // namespace
}  // namespace presentation
