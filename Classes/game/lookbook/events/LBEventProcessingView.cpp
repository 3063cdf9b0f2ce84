/*
 * Lists the running events and lets the player search them by title or by sponsor. A tab chooses
 * the field to search, the search button takes the text from the box, and refreshList filters the
 * model's sorted events and hands the result to the scroll, which makes rows for it in portions.
 * The box and the list have to exist, and the field has to be chosen, before refreshList first
 * runs.
 */
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventDialogs.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

// The record is an LBEventInfo.
class LBEventMenuItem : public LookBookRow {
public:
    using ActionsFor = std::function<lbevent::RowActions(const LBEventInfo&)>;

    bool init(QzLayer* pattern, ActionsFor actionsFor)
    {
        actionsFor_ = std::move(actionsFor);
        return LookBookRow::init(pattern);
    }
    // The clone gets the same factory, so that it can make actions for whichever event it is
    // given.
    LBEventMenuItem* clone() override { return create<LBEventMenuItem>(pattern_, actionsFor_); }

private:
    void fill() override
    {
        const LBEventInfo& event = loadData.as<LBEventInfo>();
        setName("event_" + std::to_string(event.id));
        // The actions are made anew at each fill, so they belong to the event that the row shows
        // now.
        lbevent::showEventRow(LayoutPart(content->nodeInstance()), "", event, actionsFor_(event));
    }

    ActionsFor actionsFor_;
};

// It has rows for one page of its events at first, and for one more each time that it is pulled past its end.
class LBEventMenuScroll : public CusTableScroll {
public:
    // The number of rows serves as the offset of the next portion, so the old rows must be cleared
    // before nextPage is asked. With 25 events the list has 10 rows at first, then 20, then 25; a
    // further pull adds none.
    void setDatas(LBEventModel::EventList events)
    {
        events_ = std::move(events);
        clear();
        setItems(nextPage(), -1);
        endReachedCallback = [this] {
            const int first = getItemCount();
            // nextPage runs once, before the first insertion, so the growing list doesn't shift
            // the portion being added.
            for (const CusTableLoadData& record : nextPage()) insertItem(record);
            // Loads from the first new row on, and only if there is one.
            if (getItemCount() > first) loadDefItems(first);
        };
    }

private:
    std::vector<CusTableLoadData> nextPage() const
    {
        constexpr std::size_t PageSize = 10;
        // Rows are made from events_ alone, so their number never exceeds its size, as subspan
        // requires.
        const auto rest = std::span(events_).subspan(getItems().size());
        return loadDataOf(rest.first(std::min(rest.size(), PageSize)));
    }

    LBEventModel::EventList events_;
};

class LBEventProcessingView : public LBEventPage {
public:
    bool init(LBEventScene* scene)
    {
        if (!LBEventPage::init(scene, "lb_event_enter",
                               {.top = {"enter_title_label", "event_search_layer", "event_num_layer"},
                                .bottom = {"event_sort_layer"},
                                .areas = {"event_layer_rect"},
                                .centred = {"event_bg"}}))
            return false;
        searchBox_ = InputField{.longest = 30}.putOn(need<QzLayer>("search_event_name_label"));
        // The tabs are not guarded: they play the sound themselves, and switching quickly between
        // them isn't held back by the half second that the other buttons share.
        for (const auto& [name, field] :
             {std::pair("search_event_btn", &LBEventInfo::title), {"search_sponsor_btn", &LBEventInfo::name}})
            onTap(name, [this, chosen = field] { playButtonEffect(), searchIn(chosen); })->noClickMoveEffect();
        onGuardedTap("search_btn", [this] { search(); });
        onGuardedTap("event_sort_btn", [this] { showLBEventSortView(scene_); });
        write("ongoing_num_label",
              outOf(model().processingSum, ParaConfigTemplate::get(lookbook_events::MostRunningParameter).para));

        createList();
        searchIn(&LBEventInfo::title);
        // Called directly rather than through search, so a page that opens without events doesn't
        // report a failed search.
        refreshList({});
        return true;
    }

    void onShown() override
    {
        // The box is emptied first, so all events that still run are listed again. The chosen tab
        // stays.
        listen("EVENT_LBEVENT_REFRESDHPORCESSINGEVENT", [this](Event&) {
            searchBox_->setText({});
            search();
        });
    }

private:
    void createList()
    {
        const auto actionsFor = [this](const LBEventInfo& event) {
            // Each action holds its own copy of the event. The refresh repeats the last search
            // that was run, not what has been typed into the box since.
            return lbevent::RowActions{.open = [this, event] { openEvent(event, [this] { refreshList(searched_); }); },
                                       .visit = [this, sponsor = event.uid] { scene_->onVisitPlayer(sponsor); }};
        };
        Node* area = need<Node>("event_layer_rect");
        list_ = create<LBEventMenuScroll>(CusTableScrollType::Vertical, Rect{{}, area->contentSize()},
                                          create<LBEventMenuItem>(need<QzLayer>("event_layer"), actionsFor), 1);
        list_->setName("event_list");
        area->addChild(list_);
    }

    // The list stays as it is until the next search.
    void searchIn(std::string LBEventInfo::*field)
    {
        field_ = field;
        const bool inTitles = field == &LBEventInfo::title;
        const auto showTab = [this](const char* name, const std::string& picture) {
            need<QzSprite>(name)->loadSpriteTexture(lookBookPicture("btn/ongoing_event_tab/" + picture));
        };
        showTab("search_event_btn", inTitles ? "event_choose" : "event");
        showTab("search_sponsor_btn", inTitles ? "sponsor" : "sponsor_choose_btn");
        searchBox_->setPlaceHolder(TextHelper::translateEntryById(inTitles ? "700198" : "700243"));
    }

    void search()
    {
        if (!refreshList(searchBox_->getText())) scene_->tell("700097");
    }

    // False when no event is left.
    bool refreshList(std::string text)
    {
        constexpr int sortTexts[] = {700203, 700205, 700204, 700202, 700233, 700232};
        // Sort types count from 1: type 3 takes the third entry, 700204. A type outside the table
        // leaves the label as it was.
        if (const int type = model().sortType; type >= 1 && type <= std::ssize(sortTexts))
            write("event_filter_type_label", TextHelper::translateEntryById(sortTexts[type - 1]));
        write("event_sort_type_label", TextHelper::translateEntryById(model().sortAscending ? 700206 : 700207));

        searched_ = std::move(text);
        LBEventModel::EventList events = model().getProcessEventBySort();
        // Keeps events whose chosen field contains the text exactly, upper and lower case
        // included. An empty text is found in every field, so then only the ended events drop out.
        std::erase_if(events, [this](const LBEventInfo& event) {
            return event.isOver() || (event.*field_).find(searched_) == std::string::npos;
        });
        list_->setDatas(std::move(events));
        // The first portion is in the list already, so a count of zero means that the filter left
        // nothing.
        return list_->getItemCount() > 0;
    }

    gxlib::GXEditBox* searchBox_ = nullptr; // both in the layout
    LBEventMenuScroll* list_ = nullptr;
    std::string LBEventInfo::*field_ = nullptr;
    std::string searched_; // for the rows that are shown
};

} // namespace

LBEventPage* createLBEventProcessingView(LBEventScene* scene) { return create<LBEventProcessingView>(scene); }
