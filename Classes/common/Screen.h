#pragma once

#include "engine/Object.h"
#include "framework/QzBase.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class QzLayerJson;

// What scenes and dialogs have in common: a layout whose nodes are found by name, and callbacks that die with them.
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

    // A click on the node runs the action. Gives the node for further settings.
    QzBase* onTap(const std::string& name, std::function<void()> action);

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
    Screen() = default;
    ~Screen() = default;
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;

    virtual QzLayerJson* screenLayout() const = 0;
    // The screen has left the stage.
    void dropCallbacks() { shown_ = std::make_shared<bool>(true); }

private:
    Node* findNode(const std::string& name) const;
    void reportMissing(const std::string& name, Node* standIn);

    std::shared_ptr<const bool> shown_ = std::make_shared<bool>(true);
    std::vector<Ref<Node>> standIns_;
};
