// Chooses the style in which a theme is asked for.
#pragma once

#include "zenpando/theme/oneclick/theme_records.h"

#include <QObject>

#include <functional>

namespace slide_theme
{

using ThemeErrorCallback = std::function<void(const ThemeErrorInfo&)>;
constexpr int NotStarted = 65535; // of the calls that answer 0 when they are under way

class IRecommend
{
public:
    using StyleCallback = std::function<void(const ThemeStyle&)>;

    virtual ~IRecommend() = default;
    virtual qint64 recommend(StyleCallback onStyle, ThemeErrorCallback onError) = 0; // answers in a later turn
};

class RecommendBase : public QObject, public IRecommend
{
public:
    qint64 recommend(StyleCallback onStyle, ThemeErrorCallback onError) override;

protected:
    virtual qint64 recommendStyle() = 0;

    StyleCallback m_onStyle;
    ThemeErrorCallback m_onError;
};

// By chance.
class RecommendLocal : public RecommendBase
{
    Q_OBJECT

public:
    RecommendLocal();

signals:
    void styleFinished();

private:
    qint64 recommendStyle() override { return randomThemeStyles(); }
    qint64 randomThemeStyles();

    ThemeStyle m_style;
};

// Holds the place of a choice by the content of the slides; it starts nothing.
class RecommendLLM : public RecommendBase
{
    qint64 recommendStyle() override { return NotStarted; }
};

std::unique_ptr<IRecommend> createRecommend();

} // namespace slide_theme
