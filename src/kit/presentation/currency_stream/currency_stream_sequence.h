#pragma once

#include "kit/presentation/currency_stream/currency_stream_controller.h"

namespace presentation {

// The icons of one reward on their way. Its events drive what the reward does: a counter that rises with each arrival.
class CurrencyStreamSequence : public foundation::GeneralPoolItem {
public:
    engine::Listeners<> ChildStreamReachedDestination;
    engine::Listeners<> AllChildStreamsReachedDestination;
    // Raised when an icon is gone, after what it did on its arrival.
    engine::Listeners<> ChildStreamFinished;
    engine::Listeners<> AllStreamsFinished;

    void AddCurrency(CurrencyStreamController& icon);
    virtual void Update(float seconds);

    bool IsActive() const { return !m_childStreams.empty(); }
    // How many icons haven't arrived yet; the one that is just arriving doesn't count any more.
    int TravellingStreamsCount() const { return m_travellingStreams; }
    // How many icons haven't left yet.
    int GetNumberPendingStreams() const;

    void SetSprite(const std::shared_ptr<engine::Sprite>& sprite, int tag);

protected:
    void DerivedOnPooledItemReset() override;

private:
    void OnChildStreamReachedDestination();
    void ReturnIcon(CurrencyStreamController& icon);

    engine::List<CurrencyStreamController*> m_childStreams;  // in the order in which they start
    int m_travellingStreams = 0;
};

}  // namespace presentation
