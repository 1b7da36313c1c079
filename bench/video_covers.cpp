// A cover over the poster of a video costs little beside the slide.
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"

#include "bench/bench.h"
#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

using namespace bench;

namespace
{

// Times painting a slide with a cover over its video against painting it without one. The
// constructor opens a copy of the film talk, takes the last shape of slide 2 as the video and sets
// style and text of the cover; the video is selected first, as the cover object is handed no
// shape. paint then adds or removes a tag before the clock starts, so both sides use one slide and
// don't depend on which was painted before.
class FilmSlide : HostFixture
{
public:
    FilmSlide()
    {
        // The document is opened from a copy in a temporary folder, which goes away with this
        // object.
        writeFile(m_folder.filePath("film.pptx"), readFile(sampleTalk("film")));
        openDocument(m_folder.filePath("film.pptx"), window());
        idle();
        m_slide = window().activePresentation()->slides().item(2);
        m_slide->select();
        m_video = m_slide->shapes().item(m_slide->shapes().count());
        m_video->select();
        idle();
        KxBeautifyMediaCover covers;
        covers.setMediaCoverStyle({"bench",
                                   {{"rel_btn_pos", "b"}, {"size", "18"}},
                                   {{"btn_pos", "c"}, {"url", "ring.png"}},
                                   {{"color", "000000"}, {"transparency", "0.4"}}});
        covers.setCoverText("A walk through the garden");
    }

    double paint(bool withCover)
    {
        if (withCover)
            m_video->tags().add(mediaCoverFlagTag, "1");
        else
            m_video->tags().remove(mediaCoverFlagTag);
        // Both sides have to paint in full, or a picture kept from an earlier round would hide
        // what the cover costs.
        drawing::KDrawingEnvParam anew;
        anew.themeAgent = &m_slide->themeAgent(); // such pictures aren't kept
        return milliseconds([&] { drawing::paintSlide(*m_slide, QSize(1920, 1080), anew); });
    }

private:
    void TestBody() override {}

    QTemporaryDir m_folder;
    _Slide* m_slide = nullptr;
    Shape* m_video = nullptr;
};

const Topic topic("covers", [] {
    FilmSlide slide;
    print("painting a slide with a video and its cover, against the video alone",
          compare(
              31, [&] { return slide.paint(true); }, [&] { return slide.paint(false); }),
          1.5);
});

} // namespace
