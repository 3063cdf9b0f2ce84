/*
 * Shows one entry at a time as an overlay and hands its text to a completion. Opening cancels the
 * former entry, then either takes a queued answer without showing anything or builds a new one.
 * Return, a tap and cancelling all end in finish(), which removes the overlay and schedules the
 * completion.
 */
#include "engine/text/TextEntry.h"

#include "engine/core/Director.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Touch.h"
#include "engine/graphics/View.h"
#include "engine/text/TextField.h"

#include <deque>

namespace engine::TextEntry {
namespace {

constexpr int Password = 0;
constexpr float Margin = 24, LineHeight = 56;
constexpr int TouchPriority = -1'000'000;

// A line of text with a caret at its end.
class Line : public TextField {
public:
    explicit Line(int maxLength) : maxLength_(maxLength) {}

    void setText(const std::string& input) override
    {
        // Input that is too long is refused as a whole and the former text stays; nothing is cut
        // off.
        if (maxLength_ >= 0 && utf8Length(input) > maxLength_) return;
        TextField::setText(input);
        // Must run before x is set, which needs the new width with the caret. In a window of 400
        // the box is 352 wide; a text of 500 gets x = 12 + (400 - 72 - 500) = -160 and ends at
        // 340, 12 before the box's right edge. A text that fits stays at 12.
        show((input.empty() ? "" : text()) + "|", inputColor());
        // The end, where one writes, stays in sight.
        setX(Margin / 2 + std::min(0.f, View::get().windowSize().width - 3 * Margin - contentSize().width));
    }
    void confirm() override { finish(std::string(input())); }
    void dismiss() override { cancel(); }

private:
    int maxLength_;
};

class Entry : public Layer {
public:
    bool init(const Request& request, std::function<void(const std::string&)> done)
    {
        request_ = request;
        done_ = std::move(done);

        const Size window = View::get().windowSize();
        addChild(create<ColorLayer>(Color4{0, 0, 0, 140}));
        auto* box = create<ColorLayer>(Color4{255, 255, 255}, Size{window.width - 2 * Margin, LineHeight});
        box->setPosition(Margin, window.height * 0.7f);
        addChild(box);
        auto* prompt = create<Label>(request.prompt, std::string(), 24.f, Size{box->contentSize().width, 0});
        prompt->setAnchor(0, 0);
        prompt->setPosition(Margin, box->y() + LineHeight + Margin / 2);
        addChild(prompt);

        line_ = Ref<Line>::adopt(new Line(request.maxLength));
        line_->init("", "", 30);
        line_->setAnchor(0, 0.5f);
        line_->setPosition(Margin / 2, LineHeight / 2);
        line_->setInputColor({40, 40, 48});
        line_->setSecure(request.flag == Password);
        // After the colour is set, since setText() passes it on to show().
        line_->setText(request.text);
        box->addChild(line_);
        return true;
    }

    void onEnter() override
    {
        Layer::onEnter();
        touches_ = Ref<TouchListener>::adopt(new TouchListener);
        touches_->swallows = true;
        touches_->began = [](const Touch&) { return true; };
        touches_->ended = [this](const Touch&) { line_->confirm(); };
        Input::get().add(touches_, TouchPriority);
        line_->attach();
    }

    void onLeave() override
    {
        // Undoes onEnter() in reverse order. The listener's function holds a bare this, so it must
        // not stay registered after the entry is gone.
        line_->detach();
        Input::get().remove(touches_);
        Layer::onLeave();
    }

    const Request& request() const { return request_; }
    std::function<void(const std::string&)> takeDone() { return std::move(done_); }

private:
    Request request_;
    std::function<void(const std::string&)> done_;
    Ref<Line> line_;
    Ref<TouchListener> touches_;
};

Ref<Entry>& entry()
{
    static auto* open = new Ref<Entry>;
    return *open;
}

std::deque<std::string>& answers()
{
    static auto* queue = new std::deque<std::string>;
    return *queue;
}

// The completion runs after the current call has returned, so it may open the next entry itself.
// The text is copied, as its source may be gone by then.
void answerLater(std::function<void(const std::string&)> done, const std::string& text)
{
    if (done) Scheduler::get().runOnMainThread([done = std::move(done), text] { done(text); });
}

} // namespace

void open(const Request& request, std::function<void(const std::string&)> done)
{
    cancel();
    if (!answers().empty()) {
        // The text is copied into the scheduled call before the queue lets go of it.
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
    // The entry is emptied first, so a finish() or cancel() that comes while the overlay is
    // leaving finds nothing and the completion runs once. The local reference keeps the entry
    // alive until its completion is taken.
    const Ref<Entry> finished = std::exchange(entry(), nullptr);
    Director::get().setOverlay(nullptr);
    answerLater(finished->takeDone(), text);
}

void cancel()
{
    // The request isn't changed by typing, so this is the text from before.
    if (entry()) finish(std::string(entry()->request().text));
}

void queueAnswer(std::string text) { answers().push_back(std::move(text)); }

} // namespace engine::TextEntry
