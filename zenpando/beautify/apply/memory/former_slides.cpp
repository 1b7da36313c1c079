#include "zenpando/beautify/apply/memory/former_slides.h"

#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/color_samples.h"
#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"
#include "zenpando/beautify/apply/memory/covers/lone_marks.h"
#include "zenpando/beautify/apply/memory/covers/own_places.h"
#include "zenpando/beautify/apply/memory/covers/photo_strips.h"
#include "zenpando/beautify/apply/memory/covers/regained_cover.h"
#include "zenpando/beautify/apply/memory/covers/room_of_art.h"
#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"
#include "zenpando/beautify/apply/memory/logos/places_in_deck.h"
#include "zenpando/beautify/apply/memory/losses/crowded_headings.h"
#include "zenpando/beautify/apply/memory/losses/lost_drawings.h"
#include "zenpando/beautify/apply/memory/losses/lost_emblems.h"
#include "zenpando/beautify/apply/memory/losses/lost_headings.h"
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"
#include "zenpando/beautify/apply/memory/losses/plainer_pages.h"
#include "zenpando/beautify/apply/memory/losses/sunk_words.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/apply/memory/slides_of_kinds.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/layoutkinds.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/changethemecolor.h"

#include "host/animation/animationeffect.h"
#include "host/animation/timeline.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>
#include <array>
#include <functional>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

// But for those of marks and headers that stand alike on other slides: they come with the old look.
bool losesEffects(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.01; // of the page
    LikeShapes likes;
    const std::vector<AnimationEffect*> effects = former.timeline().mainSequence().effects();
    return std::ranges::count_if(effects, [&](const AnimationEffect* effect) {
               Shape* target = effect->target();
               return target && (target->drawing().hasText() || shareOfPage(*target) > smallest) &&
                      likes.countFor(*target).slides == 0;
           }) > std::ssize(now.timeline().mainSequence().effects());
}

// Of the page, beside what the slide has of its own.
double changedShare(_Slide& former, _Slide& tried)
{
    constexpr int visible = 12; // of 255
    const QImage before = drawing::paintSlide(former, smallPage, {.paintsText = false, .paintsOwnShapes = false});
    const QImage after = drawing::paintSlide(tried, smallPage, {.paintsText = false, .paintsOwnShapes = false});
    int changed = 0;
    for (int y = 0; y < before.height(); ++y)
        for (int x = 0; x < before.width(); ++x)
            changed += differenceBetween(before.pixel(x, y), after.pixel(x, y)) > visible;
    return double(changed) / (before.width() * before.height());
}

bool areMostUnchanged(const std::vector<_Slide*>& former, const std::vector<_Slide*>& tried, double mostOfPage)
{
    size_t unchanged = 0;
    for (size_t i = 0; i < tried.size(); ++i)
        unchanged += changedShare(*former[i], *tried[i]) <= mostOfPage;
    return 2 * unchanged > tried.size();
}

// Copies of slides in the colours of a look; null without success.
std::unique_ptr<_Presentation> tryColors(_Presentation& like, const std::vector<_Slide*>& slides,
                                         const LookColors& colors)
{
    std::unique_ptr<_Presentation> trial = _Presentation::createLike(like);
    const bool isDone = trial && succeeded(SlideRange(slides).copyTo(*trial, trial->slides().count(), nullptr)) &&
                        succeeded(colors.applyTo(trial->slides().all()));
    return isDone ? std::move(trial) : nullptr;
}

// Some designs turn light in the colours of a dark look, or take none of them: bands and lines in fixed colours are no
// reason to leave slides as they are.
bool staysAsDark(_Presentation& copies, const std::vector<_Slide*>& former, const std::vector<_Slide*>& now,
                 const LookColors& colors, bool mustChange)
{
    constexpr double little = 25; // of 255
    const std::unique_ptr<_Presentation> trial = tryColors(copies, former, colors);
    if (!trial)
        return false;
    const std::vector<_Slide*> tried = trial->slides().all();
    if (mustChange && areMostUnchanged(former, tried, 0))
        return false;
    // On an average, and of the slide in the middle. One is enough: a cover in a strong colour makes no dark deck.
    const auto brightnessOfDeck = [](const std::vector<_Slide*>& slides) {
        std::vector<double> all;
        std::ranges::transform(slides, std::back_inserter(all), [](_Slide* slide) { return brightnessOf(*slide); });
        std::ranges::sort(all);
        return std::array{std::accumulate(all.begin(), all.end(), 0.0) / double(all.size()), all[all.size() / 2]};
    };
    const auto next = brightnessOfDeck(tried), before = brightnessOfDeck(former), present = brightnessOfDeck(now);
    for (size_t i = 0; i < next.size(); ++i)
        if (next[i] <= std::min(before[i], present[i]) + little)
            return true;
    return false;
}

// On a ground in a fixed colour nobody would see that the deck has another look.
bool showsLittleOf(const LookColors& colors, const std::vector<_Slide*>& former)
{
    constexpr double little = 0.02; // of the page
    const std::unique_ptr<_Presentation> trial = tryColors(former.front()->presentation(), former, colors);
    return trial && areMostUnchanged(former, trial->slides().all(), little);
}

// What stood on a panel or beside a drawing stands on bare ground now, or a sketch on the look's own art.
bool losesPlace(_Slide& former, _Slide& now)
{
    return losesPanel(former, now) || crossesSketches(former, now) ||
           (!isOfOurDesign(former) && leavesRoomEmpty(former, now) && !takesSidePanel(former, now));
}

} // namespace

HRESULT keepOneDesign(const std::vector<SlideInLook>& slides)
{
    constexpr int few = 3; // one of so many
    const auto isKept = [](const SlideInLook& one) { return one.now->master()->tags().contains(recoloredCopy); };
    const auto texts = std::ranges::count_if(slides, &SlideInLook::isText);
    const auto kept = std::ranges::count_if(slides, [&](const auto& one) { return one.isText && isKept(one); });
    const auto dressed = std::ranges::min_element(
        slides, {}, [&](const SlideInLook& one) { return std::pair(isKept(one), !one.isText); });
    if (kept < 2 || few * kept < texts || isKept(*dressed))
        return S_FALSE;
    const LookColors colors(*dressed->now->master());
    std::vector<_Slide*> former, now;
    for (const SlideInLook& one : slides) {
        former.push_back(one.former);
        now.push_back(one.now);
    }
    const HRESULT code = SlideRange(now).replaceWith(SlideRange(former));
    return failed(code) ? code : colors.applyTo(now);
}

static bool losesMoreThanSize(_Slide& former, _Slide& now) // of its heading
{
    return showsOnlyItsLayout(former) || losesEffects(former, now) || losesPhoto(former, now) ||
           crossesDrawings(former, now) || coversPicture(former, now) || emptiesFrames(former, now) ||
           shrinksDrawings(former, now) || movesBanner(former, now) || losesLogo(former, now) ||
           losesDrawing(former, now) || losesEmblem(former, now) || losesLargeSign(former, now) ||
           distortsDrawings(former, now) || displacesPictures(former, now) || leavesOwnPlaces(former, now) ||
           movesWordsOnPhoto(former, now) || tearsBackdrop(former, now) || fadesPictures(former, now) ||
           losesSamples(former, now) || !SeenContent(former).wordsLostIn(SeenContent(now)).isEmpty() ||
           sinksWords(former, now) || crowdsHeading(former, now);
}

bool losesMoreThanPanels(_Slide& former, _Slide& now)
{
    return losesHeading(former, now) || losesMoreThanSize(former, now);
}

bool losesContent(_Slide& former, _Slide& now)
{
    return losesMoreThanPanels(former, now) || (losesPlace(former, now) && !onlyTheNewCanBeDark(former, now));
}

// Beside its words, where the old look had drawn something.
static bool missesRoomAlone(const SlideBeforeAndNow& slide)
{
    auto& [former, now] = slide;
    return !losesMoreThanPanels(*former, *now) && !losesPanel(*former, *now) && !crossesSketches(*former, *now) &&
           !shrinksWords(*former, *now) && !becomesBare(*former, *now);
}

static bool isMissed(_Slide& former, _Slide& now)
{
    return losesMoreThanPanels(former, now) || shrinksWords(former, now) || becomesBare(former, now);
}

// A panel isn't worth a single slide that falls out of its deck. With a picture for its page it stands apart in any
// look.
static QVector<int> worthReturning(const std::vector<_Slide*>& former, const std::vector<_Slide*>& now)
{
    QVector<int> ids, missingPlace;
    for (size_t i = 0; i < now.size(); ++i)
        (isMissed(*former[i], *now[i]) || hasPageOfItsOwn(*former[i]) ? ids : missingPlace).append(now[i]->id());
    return missingPlace.size() > 1 ? ids + missingPlace : ids;
}

// Its words may leave a sheet on a wall where those of all others do.
static bool joinLook(_Slide& former, _Slide& slide, CustomLayout& layout, bool leavesWall)
{
    const auto isOutOfPlace = [&] { return leavesWall ? crossesSketches(former, slide) : losesPlace(former, slide); };
    const auto change = [&] {
        const UpdateThemeColorParams params;
        HRESULT code = slide.setLayoutOnly(layout);
        for (const auto step : {&_Slide::dropColorScheme, &_Slide::dropColorMapping})
            if (succeeded(code))
                code = (slide.*step)();
        if (succeeded(code))
            code = slide.setFollowMasterBackground(true);
        if (succeeded(code))
            code = slide.tags().add(recoloredCopy, "1");
        theme_color::ChangeThemeColor().updateThemeColor(&slide, true, &params);
        return code;
    };
    return succeeded(slide.presentation().transactionTool().change([&] {
        const HRESULT code =
            changeLook({&slide}, SlideMemory::Colors | SlideMemory::Fonts | SlideMemory::Design, change);
        return succeeded(code) && (isMissed(former, slide) || isOutOfPlace()) ? E_FAIL : code;
    }));
}

static bool runsAcrossArt(_Slide& slide) // its words, or a picture
{
    const std::vector<QRectF> art = artBeside(slide, {});
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        if (!isShown(leaf->api()) || !(leaf->hasText() || leaf->isPicture()))
            return false;
        const QRectF place = leaf->hasText() ? shapeWordBounds(leaf->api()) : seenFrame(leaf->api());
        return std::ranges::any_of(art,
                                   [&](const QRectF& one) { return one.intersects(place) && !one.contains(place); });
    });
}

// Clouds or leaves that run out of the page. Large art of the look beside them would make two pages in one.
static bool hasArtAtEdges(_Slide& slide)
{
    constexpr double small = 0.02, large = 0.4; // of the page
    const QRectF page({}, slide.size());
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        const QRectF frame = seenFrame(leaf->api()), seen = frame & page;
        const double share = seen.width() * seen.height() / (page.width() * page.height());
        return isDrawnOnly(leaf->api()) && isShown(leaf->api()) && !page.contains(frame) && share > small &&
               share < large;
    });
}

// Arranged as it was, on a page of the look. Else it would seem to come from another deck. The art of the look's cover
// may leave no room for a logo, or for words beside a photo.
static bool joinLook(_Slide& former, _Slide& slide, _Master& look)
{
    const bool isOnWall = groundPictureOf(slide) != nullptr;
    const bool haveOthersLeftIt = isOnPictureOfDeck(former) && !isOnPictureOfDeck(slide);
    if (isOnWall ? !haveOthersLeftIt : hasPageOfItsOwn(slide))
        return false;
    const std::vector<CustomLayout*>& layouts = look.layouts();
    const int code = slide.layout()->code();
    const auto alike = std::ranges::find(layouts, code, &CustomLayout::code);
    CustomLayout* marked = look.layoutByCode(LayoutObject);
    CustomLayout* plain = marked ? marked : look.layoutByName(layoutNameOfType(int(LayoutKind::TitleAndContent)));
    const bool isOnAlike =
        alike != layouts.end() && code != LayoutCustom && succeeded(slide.presentation().transactionTool().change([&] {
            return joinLook(former, slide, **alike, isOnWall) &&
                           !(plain && (runsAcrossArt(slide) || movesWords(former, slide) || hasArtAtEdges(former)))
                       ? S_OK
                       : E_FAIL;
        }));
    return isOnAlike || (plain && joinLook(former, slide, *plain, isOnWall));
}

FormerSlides::FormerSlides(_Presentation& presentation)
    : m_copies(_Presentation::createLike(presentation))
{
}

FormerSlides::~FormerSlides() = default;

void FormerSlides::add(_Slide& slide)
{
    SlideRange copies;
    if (m_copies && !m_ids.contains(slide.id()) &&
        succeeded(SlideRange({&slide}).copyTo(*m_copies, m_copies->slides().count(), &copies)))
        m_ids.insert(slide.id(), copies.item(1)->id());
}

_Slide* FormerSlides::copyOf(const _Slide& slide) const
{
    return m_copies ? m_copies->findSlideById(m_ids.value(slide.id(), -1)) : nullptr;
}

HRESULT FormerSlides::regainSizes(_Slide& slide) const
{
    _Slide* former = copyOf(slide);
    return former ? regainCover(*former, slide) : S_OK;
}

// The next theme arranges it anew, as it does where all slides are like it.
static bool isArrangedByTheme(_Slide& slide)
{
    return slide.tags().value(TagKey::templateSubcategory) == TagKey::themeSubcategoryValue;
}

void FormerSlides::compare(_Slide& slide)
{
    _Slide* former = copyOf(slide);
    if (!former)
        return;
    m_compared.append(slide.id());
    if (isArrangedByTheme(*former))
        return;
    if (losesContent(*former, slide))
        m_losers.append(slide.id());
    else if (becomesBare(*former, slide))
        m_bare.append(slide.id());
    if (isRicherInTheDark(*former, slide))
        m_richer.append(slide.id());
}

// It parts the deck by its colour, whichever that is, or opens it, and had a page with art of its own for that.
static bool takesColor(_Slide& former, _Slide& now)
{
    const auto hasSameLayout = [&](_Slide& other) { return other.layout() == former.layout(); };
    const bool losesArtOfCover =
        now.index() == 1 && isOfFew(former, hasSameLayout) && becomesWhiter(former, now) && losesOrnaments(former, now);
    return (losesArtOfCover || isDividerInColor(former)) && isPlainAndLight(now, false);
}

// A look that is plainer or whiter than most of the slides was chosen as such. A cover that was as white keeps its art:
// it goes with them. One that gets a colour isn't bare.
void FormerSlides::compareLooks(const std::vector<_Slide*>& slides)
{
    QVector<int> plainer, bare;
    int whiter = 0;
    for (_Slide* slide : slides) {
        _Slide* former = copyOf(*slide);
        if (!former)
            continue;
        if (m_losers.contains(slide->id())) {
            whiter += becomesBare(*former, *slide);
            continue;
        }
        const bool isBare = m_bare.contains(slide->id()), isWhiter = becomesWhiter(*former, *slide);
        if (shrinksWords(*former, *slide))
            m_losers.append(slide->id());
        else if (isBare || losesOrnaments(*former, *slide))
            plainer.append(slide->id());
        else
            whiter += isWhiter;
        if (isBare && !isWhiter && !takesColor(*former, *slide))
            bare.append(slide->id());
    }
    m_bare.clear();
    const bool isChosen = 2 * (plainer.size() + whiter) > int(slides.size());
    for (const int id : isChosen ? bare : plainer)
        if (!m_losers.contains(id))
            m_losers.append(id);
    // One deck has one design. Half of it is enough for that, but no cover alone.
    if (m_losers.size() > 1 && 2 * m_losers.size() >= int(slides.size()))
        for (const _Slide* slide : slides)
            if (m_ids.contains(slide->id()) && !m_losers.contains(slide->id()))
                m_losers.append(slide->id());
}

static HRESULT colorDivider(_Slide& former, _Slide& now)
{
    if (!takesColor(former, now))
        return S_FALSE;
    return changeLook({&now}, SlideMemory::Colors, [&] { return colorStrip(now); });
}

// What they miss beside their words comes along.
static HRESULT settleInNewLook(const std::vector<SlideBeforeAndNow>& kept)
{
    alignTitlesAgain(kept);
    for (const SlideBeforeAndNow& slide : kept) {
        levelLogosWithoutBands(*slide.former, *slide.now);
        HRESULT code = bringSidePanel(*slide.former, *slide.now);
        if (succeeded(code))
            code = colorBareStrip(*slide.now);
        if (succeeded(code))
            code = colorDivider(*slide.former, *slide.now);
        if (failed(code))
            return code;
        takeRoomOfArt(*slide.former, *slide.now);
    }
    return S_OK;
}

// They still are in the theme that was chosen, however they are arranged.
static HRESULT replaceWithFormer(const std::vector<_Slide*>& slides, const std::vector<_Slide*>& former)
{
    const std::array keys{TagKey::slideThemeId, TagKey::slideThemeName};
    std::vector<std::array<QString, 2>> themes;
    for (_Slide* slide : slides)
        themes.push_back({slide->tags().value(keys[0]), slide->tags().value(keys[1])});
    HRESULT code = SlideRange(slides).replaceWith(SlideRange(former));
    for (size_t i = 0; i < slides.size(); ++i)
        for (size_t key = 0; key < keys.size() && succeeded(code); ++key)
            if (!themes[i][key].isEmpty())
                code = slides[i]->tags().add(keys[key], themes[i][key]);
    return code;
}

static HRESULT putBack(const std::vector<_Slide*>& former, const std::vector<_Slide*>& slides, _Master& look,
                       const LookColors& colors, bool areFew)
{
    _Presentation& presentation = look.presentation();
    const std::vector<_Master*> known = presentation.designs().masters();
    HRESULT code = replaceWithFormer(slides, former);
    for (const _Master* master : std::vector(presentation.designs().masters()))
        if (succeeded(code) && std::ranges::find(known, master) == known.end())
            code = master->design()->setPreserved(false); // it goes again with its last slide
    const bool isDark = look.colorMapping() == drawing::SchemeColorMapping::dark();
    const bool leavesGround = areFew || (isDark && showsLittleOf(colors, former));
    std::vector<_Slide*> returning, leavingGround;
    for (size_t i = 0; i < slides.size() && succeeded(code); ++i) {
        if (areFew && joinLook(*former[i], *slides[i], look)) {
            code = removeLoneMarks(*slides[i]);
            if (succeeded(code))
                code = bringSidePanel(*former[i], *slides[i]);
            if (succeeded(code))
                code = colorDivider(*former[i], *slides[i]);
            continue;
        }
        returning.push_back(slides[i]);
        if (leavesGround && isOnGroundOfDeck(*former[i]))
            leavingGround.push_back(slides[i]);
    }
    return failed(code) || returning.empty() ? code : colors.applyTo(returning, nullptr, leavingGround);
}

HRESULT FormerSlides::bringBackLosers(_Presentation& presentation, _Master& look) const
{
    const HRESULT code = bringBack(presentation, look);
    if (failed(code))
        return code;
    const std::vector<SlideBeforeAndNow> slides = compared(presentation);
    std::vector<SlideInLook> all;
    for (const SlideBeforeAndNow& one : slides)
        all.push_back({one.former, one.now, true});
    return failed(keepTitlesAlike(all)) || failed(keepPlacesInDeck(slides)) ? E_FAIL : code;
}

std::vector<SlideBeforeAndNow> FormerSlides::compared(_Presentation& presentation) const
{
    std::vector<SlideBeforeAndNow> slides;
    for (const int id : m_compared)
        if (_Slide* slide = presentation.findSlideById(id))
            slides.push_back({m_copies->findSlideById(m_ids.value(id)), slide});
    return slides;
}

HRESULT FormerSlides::bringBack(_Presentation& presentation, _Master& look) const
{
    std::vector<_Slide*> slides, former;
    const auto choose = [&](const QVector<int>& ids) {
        slides.clear();
        former.clear();
        for (const int id : ids)
            if (_Slide* slide = presentation.findSlideById(id)) {
                slides.push_back(slide);
                former.push_back(m_copies->findSlideById(m_ids.value(id)));
            }
    };
    const LookColors colors(look);
    const QVector<int> allLosers = m_losers + m_bare;
    const bool isRicher = 2 * m_richer.size() > m_compared.size();
    const bool areMost = isRicher || (allLosers.size() < m_compared.size() && 2 * allLosers.size() > m_compared.size());
    choose(areMost ? m_compared : allLosers); // one deck has one design
    if (areMost && !isRicher && !slides.empty() && !staysAsDark(*m_copies, former, slides, colors, false))
        choose(allLosers);
    const bool areAll = allLosers.size() == m_compared.size();
    if ((isRicher || areAll) && !slides.empty() && !staysAsDark(*m_copies, former, slides, colors, isRicher)) {
        QVector<int> losers = allLosers;
        // A panel isn't worth a light page, nor a heading a deck of two kinds.
        for (size_t i = 0; i < slides.size(); ++i) {
            const bool losesMore =
                areAll ? losesMoreThanSize(*former[i], *slides[i])
                       : !losesPlace(*former[i], *slides[i]) || losesMoreThanPanels(*former[i], *slides[i]);
            if (!losesMore && !becomesBare(*former[i], *slides[i]))
                losers.removeAll(slides[i]->id());
        }
        choose(losers);
    }
    if (2 * slides.size() < size_t(m_compared.size()))
        choose(worthReturning(former, slides));
    std::vector<SlideBeforeAndNow> kept = compared(presentation);
    if (!slides.empty() && slides.size() < kept.size()) {
        QVector<int> losers;
        for (const _Slide* slide : SlidesOfKinds(kept).together(slides, missesRoomAlone))
            losers.append(slide->id());
        choose(losers);
    }
    std::erase_if(kept, [&](const auto& one) { return std::ranges::find(slides, one.now) != slides.end(); });
    if (const HRESULT code = settleInNewLook(kept); failed(code))
        return code;
    const bool areFew = slides.size() < kept.size() || m_compared.size() == 1;
    if (slides.empty())
        return S_FALSE;
    const HRESULT code = putBack(former, slides, look, colors, areFew);
    return failed(code) ? code : S_OK;
}
