// Asks where the files of a theme's contents page lie, one for each number of items.
#pragma once

#include "zenpando/theme/oneclick/fetch/irecommend.h"

namespace slide_theme
{

class IContentsFetch
{
public:
    using Callback = std::function<void(const ThemeContentsResponseData&)>;

    virtual ~IContentsFetch() = default;
    virtual bool getContensAsync(const QString& templateId, Callback onSuccess, ThemeErrorCallback onError) = 0;
};

std::unique_ptr<IContentsFetch> createContentsFetch(bool professional);

class IContentsFetchCtrl
{
public:
    using Callback = std::function<void(QObject* requester, const ThemeContentsResponseData&)>;

    virtual ~IContentsFetchCtrl() = default;
    // One of the two is called in a later turn while the requester and this object live. A further call ends the one
    // before without a word.
    virtual bool getContentsAsync(const QString& templateId, QObject* requester, Callback onSuccess,
                                  ThemeErrorCallback onError) = 0;
    virtual bool isProfessional() const = 0;
};

class ContentsFetchCtrl : public IContentsFetchCtrl
{
public:
    explicit ContentsFetchCtrl(bool professional)
        : m_professional(professional)
    {
    }

    bool getContentsAsync(const QString& templateId, QObject* requester, Callback onSuccess,
                          ThemeErrorCallback onError) override;
    bool isProfessional() const override { return m_professional; }

private:
    std::unique_ptr<IContentsFetch> m_fetch;
    const bool m_professional;
};

} // namespace slide_theme
