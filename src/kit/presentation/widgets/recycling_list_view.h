#pragma once

#include <functional>
#include <memory>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class ScrollView;
class Template;
}  // namespace engine

namespace presentation {

class RecyclingListView;

// Base of the rows of a recycling list.
class RecyclingListViewItem : public engine::Component {
public:
    engine::Maybe<RecyclingListView> ParentList() const { return m_parentList.Get(); }
    int CurrentRow() const { return m_currentRow; }

private:
    friend class RecyclingListView;

    engine::Ref<RecyclingListView> m_parentList;
    int m_currentRow = 0;
};

// A list as long as one likes with no more row objects than one sees: those that leave the view come back as the next rows.
class RecyclingListView : public engine::Component, public engine::ILateUpdated {
public:
    // Fills a row object with what belongs into that row.
    std::function<void(RecyclingListViewItem&, int row)> ItemCallback;

    int RowCount() const { return m_rowCount; }
    // Sets the number of rows. Another number begins at the top.
    void SetRowCount(int count);
    void Clear() { SetRowCount(0); }

    // Refresh() fills all rows anew and begins at the top. Refresh(rowStart, count) fills those of the given rows that are shown,
    // and doesn't scroll.
    void Refresh();
    void Refresh(int rowStart, int count);
    // Brings the row into the middle, as far as the list reaches.
    void ScrollToRow(int row);

    // The list is updated after the scroll view.
    int OrderNumber() const override { return 1; }
    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    glm::vec2 ItemSize();
    float RowHeight() { return ItemSize().y + m_rowPadding; }
    float HiddenHeight() const;  // by how much the content is higher than the view
    int FirstRow();              // the spare row above the first visible one
    // Makes the row objects that are missing; false when there were enough.
    bool MakeItems();
    void AddItem();
    void Bind(int row);

    engine::Shared<engine::Template> m_childTemplate;
    float m_rowPadding = 15;
    float m_preAllocHeight = 0;  // rows for at least this height are made at once
    engine::Ref<engine::ScrollView> m_scrollRect;

    int m_rowCount = 0;
    engine::List<engine::Ref<RecyclingListViewItem>> m_childItems;  // row r is shown by number r modulo their count
    int m_sourceDataRowStart = 0;                                   // the first row that has an object
};

}  // namespace presentation
