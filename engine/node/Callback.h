#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

/// A function that may replace or clear itself while it runs. An empty one does nothing.
template <class Signature>
class Callback;

template <class Result, class... Args>
class Callback<Result(Args...)> {
public:
    Callback() = default;
    template <class Function>
    requires std::convertible_to<Function, std::function<Result(Args...)>> Callback(Function function) {
        std::function<Result(Args...)> wrapped = std::move(function);
        if (wrapped) m_function = std::make_shared<const std::function<Result(Args...)>>(std::move(wrapped));
    }

    explicit operator bool() const { return m_function != nullptr; }
    Result operator()(Args... args) const {
        const auto running = m_function;
        return running ? (*running)(std::forward<Args>(args)...) : Result();
    }

private:
    std::shared_ptr<const std::function<Result(Args...)>> m_function;
};

}  // namespace engine
