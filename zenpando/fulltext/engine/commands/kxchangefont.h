// Gives a slide the fonts of a font group, whose files have been fetched before.
#pragma once

#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/theme/colorsfonts/change_font.h"

#include <optional>

class KxChangeFont : public KxFullTextBeautifyCommand
{
    Q_OBJECT
public:
    int type() const override { return ChangeFont; }

    // None while files of the group are missing, or when it has no fonts.
    static std::optional<FontCommand> fontsOfGroup(int groupId);

protected:
    HRESULT change(CommandResult& result) override;

private:
    bool isSet(const char* parameter, bool otherwise) const;
};
