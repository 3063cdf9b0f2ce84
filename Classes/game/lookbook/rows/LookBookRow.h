#pragma once

#include "Classes/common/lists/CusTableScroll.h"
#include "Classes/common/widgets/LayoutPart.h"

#include <functional>
#include <string>

class ClothesSet;
class LookBookLogInfo;
struct LookBookLogAttribute;

// A round portrait that fills the placeholder, as its child. Another one takes its place.
void putAvatar(Node* placeholder, const ClothesSet& outfit, int frameId);
// "game/ui/system/lookbook/NAME.png"
std::string lookBookPicture(const std::string& name);
// A post's likes and presents in "comment_icon_like_count", "..._present01_count" and "..._present02_count".
void showReactionCounts(Node* part, const LookBookLogAttribute& post);
// Whose post a group photo was made with, on a plate that grows around its middle. False, and hidden, for other posts.
bool showPartnerPlate(Node* layer, const LookBookLogInfo& post);

// What the rows of the lookbook's lists have in common. A row is only its record and its settings until it comes into
// view; a frame later it gets a copy of its pattern, a hidden part of a layout, and fills that. So whatever is set on a
// row is kept, and shown by showState(). Records come as the value in the load data:
//
//     auto* list = putList<CusTableScroll, LookBookFollowItem>(area, pattern);
//     list->setItems(loadDataOf(players), -1);
//
// What is scrolled out of its list takes no taps.
class LookBookRow : public CusTableScrollItem {
public:
    using Action = std::function<void()>;

    bool init(QzLayer* pattern);
    void onItemEnter(CusTableItemLoadType) override;
    void loadItemData() final;
    void removeLoadedData() override;
    void setIsSelected(bool on) override { set(selected, on); }

protected:
    // Shows the record, once for each time that it is loaded.
    virtual void fill() = 0;
    // Shows the settings and binds the taps: after fill(), and whenever a setting changes.
    virtual void showState() {}
    template <class T, class Value>
    void set(T& setting, Value&& value)
    {
        setting = std::forward<Value>(value);
        if (isFilled_) showState();
    }

    // The content, made now if there is none.
    void makeContent();
    void dropContent();
    bool isFilled() const { return isFilled_; }

    // --- parts of the content; those that the pattern lacks are passed over ---

    LayoutPart parts() const { return LayoutPart(content ? content->nodeInstance() : nullptr); }
    // How long ago that was.
    void writeAge(const std::string& name, int time);
    void showAvatar(const std::string& name, const ClothesSet& outfit, int frameId) const;
    // A button keeps its touches from what lies below it. Without an action it takes none.
    void onTap(const std::string& name, Action action) const;
    // A larger part, or the whole row: a drag that begins there moves the list.
    void onAreaTap(const std::string& name, Action action) const;
    void onRowTap(Action action);

    Ref<QzLayer> pattern_;

private:
    bool isFilled_ = false;
};

template <class Row>
Row* createRow(QzLayer* pattern)
{
    pattern->setVisible(false);
    return create<Row>(pattern);
}

// A list of such rows, one below the other, that fills an area of a layout.
template <class List, class Row>
List* putList(Node* area, QzLayer* pattern)
{
    List* list = List::create(CusTableScrollType::Vertical, {{}, area->contentSize()}, createRow<Row>(pattern));
    area->addChild(list);
    return list;
}

template <class Records>
std::vector<CusTableLoadData> loadDataOf(const Records& records)
{
    std::vector<CusTableLoadData> data;
    for (const auto& record : records) data.emplace_back().record = record;
    return data;
}

// The cells of a list that has only rows of this class.
template <class Row>
std::vector<Row*> rowsOf(const QzCellList* list)
{
    std::vector<Row*> rows;
    for (int i = 0; list && i < list->getItemCount(); ++i) rows.push_back(list->getItem<Row>(i));
    return rows;
}
