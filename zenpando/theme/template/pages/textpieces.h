// People build one line of large type out of several text boxes. These join the pieces again, so that a page has one
// title where its author sees one.
#pragma once

#include "host/base/result.h"
#include "zenpando/theme/template/pages/pagerecord.h"

namespace theme_template
{

class TextPieces
{
public:
    virtual ~TextPieces() = default;

    // Stands inside the caller's step. A piece goes only once its text has arrived.
    HRESULT merge(PageRecord& page, bool* changed = nullptr) const;

protected:
    virtual bool isPiece(const QString& text) const = 0;
};

class TitleTextPieces : public TextPieces
{
protected:
    bool isPiece(const QString& text) const override;
};

class ContentsTextPieces : public TextPieces
{
protected:
    bool isPiece(const QString& text) const override;
};

std::unique_ptr<TextPieces> createTextPieces(const QString& kind); // null for kinds whose pieces stay apart

} // namespace theme_template
