#pragma once

#include "engine/core/Object.h"
#include "framework/nodes/QzBase.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class QzLayerJson;
class QzSprite;
class TextButton;
namespace engine {
class Event;
class EventListener;
class Label;
} // namespace engine

// What scenes and dialogs have in common: a layout whose nodes are found by name, and callbacks that end with them.
class Screen {
public:
    // A node that the layout must have. If it hasn't, or one of another kind, the log says so and an invisible stand-in
    // takes its place, so the screen goes on without it.
    template <class T>
    T* need(const std::string& name)
    {
        if (T* node = dynamic_cast<T*>(findNode(name))) return node;
        T* standIn = engine::create<T>();
        reportMissing(name, standIn);
        return standIn;
    }

    // Makes a picture a button: it darkens while it is pressed, and a tap runs the action. A finger that leaves it
    // presses no more.
    QzSprite* onButton(const std::string& name, std::function<void()> action);
    // The same for any other part of the screen. Gives the node for further settings: noClickMoveEffect() for an area
    // that isn't to change while it is pressed.
    QzBase* onTap(const std::string& name, std::function<void()> action);

    // The text button of that style, in the place that the layout has for it: "button_" + style.
    TextButton* putButton(int style, std::function<void()> action);
    // Writes a text where the layout has room for one, in that place's style. An empty text clears the label.
    Label* write(const std::string& name, const std::string& text);
    // The words that the layout has for it.
    Label* writeOwnText(const std::string& name);
    // The sound of a button.
    static void playButtonEffect();
    // The action with that sound before it.
    static std::function<void()> withSound(std::function<void()> action);
    // Gives the layout's labels their words, but for those that have none or have a label already.
    void showLayoutTexts();

    // Wraps a callback so that it does nothing once the screen has gone. For whatever answers later:
    //
    //     NetworkDataHelper::buyLevelPasses(level, whileShown([this](int code) { ... }));
    template <class Callback>
    auto whileShown(Callback callback) const
    {
        return [screen = std::weak_ptr<const bool>(shown_), callback = std::move(callback)](auto&&... values) mutable {
            if (!screen.expired()) callback(std::forward<decltype(values)>(values)...);
        };
    }

    // The log lines about missing nodes have this tag.
    static constexpr const char* LogTag = "Screen";

protected:
    Screen();
    ~Screen();
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;

    virtual QzLayerJson* screenLayout() const = 0;
    // Until the screen leaves the stage.
    void listen(const std::string& event, std::function<void(Event&)> handler);
    // The screen has left the stage.
    void dropCallbacks();

private:
    Node* findNode(const std::string& name) const;
    void reportMissing(const std::string& name, Node* standIn);

    std::shared_ptr<const bool> shown_ = std::make_shared<bool>(true);
    std::vector<Ref<Node>> standIns_;
    std::vector<Ref<EventListener>> listeners_;
};
