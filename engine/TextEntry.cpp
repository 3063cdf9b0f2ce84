/*
 * Asks for a line of text in an overlay, with at most one entry open at a time. open cancels the
 * entry before it, then either uses up a queued answer without showing anything or creates an
 * Entry, which becomes the keyboard's user on entering. Confirming hands the typed text to finish
 * and dismissing hands over an empty one; finish removes the overlay and passes the text to the
 * completion through the scheduler.
 */
#include "engine/TextEntry.h"

#include "engine/Director.h"
#include "engine/Keyboard.h"
#include "engine/Label.h"
#include "engine/Scheduler.h"
#include "engine/Touch.h"
#include "engine/View.h"

#include <deque>

namespace engine::TextEntry {
namespace {

constexpr int Password = 0;
constexpr float Margin = 24, LineHeight = 56;
constexpr int TouchPriority = -1'000'000;

class Entry : public Layer, public KeyboardUser {
public:
    bool init(const Request& request, std::function<void(const std::string&)> done)
    {
        request_ = request;
        text_ = request.text;
        done_ = std::move(done);

        const Size window = View::get().windowSize();
        addChild(create<ColorLayer>(Color4{0, 0, 0, 140}));
        auto* line = create<ColorLayer>(Color4{255, 255, 255}, Size{window.width - 2 * Margin, LineHeight});
        line->setPosition(Margin, window.height * 0.7f);
        addChild(line);
        auto* prompt = create<Label>(request.prompt, std::string(), 24.f, Size{line->contentSize().width, 0});
        prompt->setAnchor(0, 0);
        prompt->setPosition(Margin, line->y() + LineHeight + Margin / 2);
        addChild(prompt);
        label_ = create<Label>("", std::string(), 30.f);
        label_->setAnchor(0, 0.5f);
        label_->setPosition(Margin / 2, LineHeight / 2);
        label_->setTextColor({40, 40, 48});
        line->addChild(label_);
        show();
        return true;
    }

    void onEnter() override
    {
        Layer::onEnter();
        touches_ = Ref<TouchListener>::adopt(new TouchListener);
        touches_->swallows = true;
        touches_->began = [](const Touch&) { return true; };
        // A tap anywhere confirms, since began accepts every touch.
        touches_->ended = [](const Touch&) { Keyboard::user()->confirm(); };
        Input::get().add(touches_, TouchPriority);
        Keyboard::open(this);
    }

    void onLeave() override
    {
        Keyboard::close(this);
        Input::get().remove(touches_);
        Layer::onLeave();
    }

    void insertText(const std::string& text) override
    {
        // Text that would pass the limit is refused whole, not cut: with a limit of 5 and 4
        // characters present, inserting two changes nothing.
        if (request_.maxLength >= 0 && utf8Length(text_) + utf8Length(text) > request_.maxLength) return;
        text_ += text;
        show();
    }

    // Removes one whole UTF-8 character: the loop drops the continuation bytes, then the lead byte
    // goes. For the two bytes C3 A9, A9 goes first, then C3.
    void deleteBackward() override
    {
        while (!text_.empty() && (text_.back() & 0xc0) == 0x80) text_.pop_back();
        if (!text_.empty()) text_.pop_back();
        show();
    }

    void confirm() override { finish(std::string(text_)); }
    void dismiss() override { cancel(); }

    const Request& request() const { return request_; }
    // Moves the handler out, so it can be taken only once.
    std::function<void(const std::string&)> takeDone() { return std::move(done_); }

private:
    void show()
    {
        std::string shown = text_;
        if (request_.flag == Password) {
            shown.clear();
            // One dot for each character, not each byte.
            for (int i = utf8Length(text_); i > 0; --i) shown += "•";
        }
        label_->setText(shown + "|");
        // The end, where one writes, stays in sight.
        const float room = View::get().windowSize().width - 3 * Margin;
        // The room is the line's width less half a margin on both sides. In a window 640 wide it
        // is 568, so a label of 600 moves to 12 - 32 = -20, while a shorter one stays at 12.
        label_->setX(Margin / 2 + std::min(0.f, room - label_->contentSize().width));
    }

    Request request_;
    std::string text_;
    std::function<void(const std::string&)> done_;
    Label* label_ = nullptr;
    Ref<TouchListener> touches_;
};

Ref<Entry>& entry()
{
    // Never deleted, so an entry still open isn't destroyed among the statics at program exit.
    static auto* open = new Ref<Entry>;
    return *open;
}

std::deque<std::string>& answers()
{
    static auto* queue = new std::deque<std::string>;
    return *queue;
}

void answerLater(std::function<void(const std::string&)> done, const std::string& text)
{
    // The text is captured by value, because open pops the queued string right after this call.
    if (done) Scheduler::get().runOnMainThread([done = std::move(done), text] { done(text); });
}

} // namespace

void open(const Request& request, std::function<void(const std::string&)> done)
{
    // Comes first, so an entry still open gets its empty answer before the new request is handled.
    cancel();
    if (!answers().empty()) {
        answerLater(std::move(done), answers().front());
        answers().pop_front();
        return;
    }
    entry() = create<Entry>(request, std::move(done));
    Director::get().setOverlay(entry());
}

const Request* current() { return entry() ? &entry()->request() : nullptr; }

void finish(const std::string& text)
{
    if (!entry()) return;
    // Emptying entry() first makes a nested finish return at once, while this reference keeps the
    // entry alive until its handler has been taken.
    const Ref<Entry> finished = std::exchange(entry(), nullptr);
    Director::get().setOverlay(nullptr);
    answerLater(finished->takeDone(), text);
}

void cancel() { finish(""); }

void queueAnswer(std::string text) { answers().push_back(std::move(text)); }

} // namespace engine::TextEntry
