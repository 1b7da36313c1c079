// A theme change that spares the slides whose layouts have shapes marked "#fgm#". They keep their layouts, which move
// to the theme's design; designs of former themes that nobody needs any more go.
#pragma once

#include "zenpando/theme/oneclick/apply/kxapplytheme.h"

#include <set>

class _Master;

namespace slide_theme
{
class IThemeSchedule;
}

namespace theme
{

class KxCustomApplyTheme : public KxApplyTheme
{
    Q_OBJECT
public:
    using KxApplyTheme::KxApplyTheme;

protected:
    HRESULT prepareSlides(const QVariantMap& theme) override;
    HRESULT finishDesigns() override;
    void onTemplateDownloaded(int templateId, const slide_theme::TemplataData& file) override;
    void applyTemplatePresentation() override;

private:
    using SlidesByLayout = QMultiMap<int, int>; // ids of both

    HRESULT updateSlideIndexes();
    void handleDesign(_Master& master);
    HRESULT carryLayouts(_Master& master, bool isTemplate);

    std::map<int, SlidesByLayout> m_masterLayouts; // the spared slides, for each master of a chosen slide
    std::set<int> m_preservedMasters;              // kept alive until the end
};

// With a window that shows the progress and can cancel.
class KxCustomApplyThemeWithUi : public KxCustomApplyTheme
{
    Q_OBJECT
public:
    KxCustomApplyThemeWithUi(_Presentation* presentation, const std::vector<int>& slideIndexes,
                             const ApplyThemeOptions& options = {});
    ~KxCustomApplyThemeWithUi() override;

    HRESULT apply(const QVariantMap& data, const QVariantMap& theme, qint64 startTime,
                  const slide_theme::TemplataData* given = nullptr, bool skipStandardLayout = false) override;

private:
    void onCloseSchedule();

    std::unique_ptr<slide_theme::IThemeSchedule> m_schedule;
};

} // namespace theme
