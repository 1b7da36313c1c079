// The answer that a page waits for. It is given once: with false when the last copy goes and nobody has answered, as
// when the work was stopped.
#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace fulltext_beautify
{

class Answer
{
public:
    Answer(std::function<void(bool)> give = {}) : m_state(std::make_shared<State>()) { m_state->give = std::move(give); }

    void operator()(bool ok) const { m_state->end(ok); }

private:
    struct State {
        std::function<void(bool)> give;
        ~State() { end(false); }
        void end(bool ok)
        {
            if (const auto once = std::exchange(give, {}))
                once(ok);
        }
    };
    std::shared_ptr<State> m_state;
};

} // namespace fulltext_beautify
