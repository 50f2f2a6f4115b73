#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace analytics {

class Notice;

// Which notices somebody asks for.
struct NoticeFilterOptions {
    std::string Placement;  // empty for any
    bool IncludeRead = false;
    bool IncludeMarkedForDeletion = false;

    static NoticeFilterOptions UnreadAtPlacement(std::string placement) { return {std::move(placement)}; }
    bool DoesNoticePassFilter(const Notice& notice) const;
};

// Where notices come from, and what keeps their marks.
class INoticeSource {
public:
    virtual ~INoticeSource() = default;

    virtual std::string Name() const = 0;
    virtual bool Ready() const = 0;
    // Looks whether the source has new notices. True when something changed.
    virtual bool Refresh(std::string_view context) = 0;
    virtual std::vector<std::shared_ptr<Notice>> GetNotices(const NoticeFilterOptions& options) = 0;
    // The notice of that id; none when the source has no such notice.
    virtual std::shared_ptr<Notice> TryGetNotice(std::string_view id) = 0;
    // Called by a notice when it is marked as read or for deletion.
    virtual void OnNoticeStatusChanged(Notice& notice) = 0;

    bool HasNotices(const NoticeFilterOptions& options) { return !GetNotices(options).empty(); }
    std::vector<std::string> GetNoticeIDs(const NoticeFilterOptions& options);
    bool ContainsNoticeID(std::string_view id) { return TryGetNotice(id) != nullptr; }
    bool ContainsNotice(const Notice& notice);
};

// A message to the player: a text, where it may appear, and parameters of which some grant rewards. It is kept as one line of
// text: "id=spring;body=Enjoy five dice;param_award_Dice=5".
class Notice {
public:
    Notice(engine::Ref<INoticeSource> source, std::string id) : ID(std::move(id)), m_source(std::move(source)) {}
    virtual ~Notice() = default;

    std::string ID;
    std::string Type;
    int Priority = 0;
    std::string Sender;
    std::string Recipient;
    std::string Title;
    std::string Body;
    engine::DateTime Date;
    std::vector<std::string> Placements;  // none for everywhere
    engine::OrderedMap<std::string, std::string> Parameters;

    bool Valid() const { return !ID.empty() && !Body.empty(); }
    bool ShouldShowForPlacement(std::string_view placement) const;

    bool Read() const { return m_read; }
    bool MarkedForDeletion() const { return m_markedForDeletion; }
    // The notice's source hears of the first reading, unless the event is suppressed.
    void MarkAsRead(bool suppressEvent = false) { Mark(m_read, suppressEvent); }
    void MarkForDeletion(bool suppressEvent = false) { Mark(m_markedForDeletion, suppressEvent); }

    // Parameters that the text doesn't mention stay as they are.
    void ApplyParameterString(std::string_view text);
    virtual std::string CreateParameterString() const;

private:
    void Mark(bool& mark, bool suppressEvent);

    engine::Ref<INoticeSource> m_source;
    bool m_read = false;
    bool m_markedForDeletion = false;
};

}  // namespace analytics
