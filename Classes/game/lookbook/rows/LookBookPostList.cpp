/*
 * Keeps a scrolling list of posts in which each post is found by its log id. The pattern row gets
 * the style object that this list also holds, so the style must have its patterns and actions
 * before that row is made. Changes to a post go to its row if it is listed and are otherwise
 * dropped. Switching the columns rebuilds all rows from their posts.
 */
#include "Classes/game/lookbook/rows/LookBookPostList.h"

#include "framework/layouts/QzLayerJson.h"

LookBookPostList* LookBookPostList::createIn(Node* area, PostActions actions, int showType)
{
    auto* list = engine::create<LookBookPostList>(area->contentSize(), std::move(actions), showType);
    area->addChild(list);
    return list;
}

bool LookBookPostList::init(Size size, PostActions actions, int showType)
{
    const QzLayerJson* layout = QzLayerJson::create("game/json/UI/System/lookbook/lb_diary_list_1.json");
    style_ = std::make_shared<LookBookLogItem::Style>();
    style_->patterns = layout->getSubLayer("list");
    style_->patterns->removeFromParent();
    style_->actions = std::move(actions);
    CusNonstandardScroll::init(CusTableScrollType::Vertical, {{}, size}, engine::create<LookBookLogItem>(style_), 1);
    setShowType(showType);
    return true;
}

void LookBookPostList::setPosts(const LookBookLogInfoVector& posts) { setItems(loadDataOf(posts), -1); }

bool LookBookPostList::append(const LookBookLogInfoVector& posts)
{
    const int before = getItemCount();
    // Looks among the rows anew for each post, so one that comes twice in the same page is added
    // once too. With a and b listed, appending b and c adds only c.
    for (const CusTableLoadData& data : loadDataOf(posts))
        if (!rowOf(data.as<Ref<LookBookLogInfo>>()->attribute.key.logId)) insertItem(data);
    return getItemCount() > before;
}

void LookBookPostList::remove(const std::string& logId)
{
    if (const LookBookLogItem* row = rowOf(logId)) removeItem(row->index);
}

void LookBookPostList::removePostsOf(int ownerId)
{
    // The ids are gathered first, because remove() changes the rows and their indices; each id is
    // then looked up afresh.
    std::vector<std::string> posts;
    for (const LookBookLogItem* row : rows())
        if (row->post()->attribute.ownerId == ownerId) posts.push_back(row->post()->attribute.key.logId);
    for (const std::string& post : posts) remove(post);
}

void LookBookPostList::setShowType(int showType)
{
    // Holds the posts while their rows are removed. The new column mode has to be set before
    // setPosts() makes rows again.
    LookBookLogInfoVector posts;
    for (const LookBookLogItem* row : rows()) posts.emplace_back(row->post());
    removeAllItems();
    style_->compactMode = showType != OneColumn;
    setColumns(style_->compactMode ? 2 : 1);
    setItemSpace(5, 10, style_->compactMode ? 10 : 2);
    setPosts(posts);
}

LookBookLogItem* LookBookPostList::rowOf(const std::string& logId) const
{
    for (LookBookLogItem* row : rows())
        if (row->post()->attribute.key.logId == logId) return row;
    return nullptr;
}

LookBookLogItem* LookBookPostList::rowOf(const LookBookLogKey& key) const
{
    LookBookLogItem* row = rowOf(key.logId);
    // The id alone isn't enough here: a row whose key differs in another part counts as not
    // listed.
    return row && row->post()->attribute.key == key ? row : nullptr;
}

void LookBookPostList::updateAttribute(const LookBookLogAttribute& attribute)
{
    LookBookLogItem* row = rowOf(attribute.key);
    if (!row) return;
    row->post()->attribute.takeReactions(attribute);
    row->refrishView();
}

void LookBookPostList::setFollowed(int ownerId, bool followed)
{
    for (LookBookLogItem* row : rows())
        if (row->post()->attribute.ownerId == ownerId) row->setFollowButtonStatus(followed);
}
