// Commands that lay a downloaded template on a slide. The match has found the template and paired its units with those
// of the slide; both stand in the result.
#pragma once

#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"

// The template's look. Text slides keep their arrangement and take its background; others take the whole page.
class KxChangeSkin : public KxFullTextBeautifyCommand
{
    Q_OBJECT
public:
    int type() const override { return ChangeSkin; }

protected:
    HRESULT change(CommandResult& result) override;

private:
    HRESULT dressTextSlide(_Presentation& design, const CommandResult& result, std::vector<int>& art);
    HRESULT dressOtherSlide(_Presentation& design, CommandResult& result);
};

// The template's arrangement, in the slide's own look. The second working copy gets the slide, too, so that skins can
// be tried on it.
class KxTidyLayout : public KxFullTextBeautifyCommand
{
    Q_OBJECT
public:
    int type() const override { return TidyLayout; }

protected:
    HRESULT change(CommandResult& result) override;

private:
    HRESULT arrangeTextSlide(_Presentation& design, CommandResult& result);
    HRESULT arrangeOtherSlide(_Presentation& design, CommandResult& result);
    FeatureResult& preparedFeatures(CommandResult& result) const;
};
