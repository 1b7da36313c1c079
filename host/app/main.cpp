/*
 * Decides from the raw arguments whether a job needs windows. Without one of the windowless
 * options, runWithWindows() gathers decks and a script and hands them to runWindowed(). Otherwise
 * main() makes an application without a screen, parses the options and either runs the painter or
 * calls convert(), which opens one deck, saves a copy and writes pictures as asked. Problems found
 * on the way are printed by fail(), whose result becomes the exit code. The platform and the
 * message handler have to be set before the application object exists, because they already count
 * while it starts.
 */
#include "host/addons/kpomraresapplysdk.h"
#include "host/app/painter.h"
#include "host/app/windowed.h"
#include "host/document/presentation.h"
#include "host/drawing/picturereading.h"
#include "host/drawing/slidepainter.h"

#include <QCommandLineParser>
#include <QDir>
#include <QGuiApplication>
#include <QLoggingCategory>
#include <QTextStream>

namespace
{

constexpr int pictureWidth = 960;
constexpr int highestRatio = 8; // pictures of pages that are higher still get narrower

// simplified() folds line breaks into blanks, so a reason of several lines is still printed as
// one. The 1 is returned so that callers can end with "return fail(...)".
int fail(const QString& text)
{
    QTextStream(stderr) << "pando: " << text.simplified() << '\n';
    return 1;
}

int savePictures(_Presentation& presentation, const QString& folder)
{
    if (!QDir().mkpath(folder))
        return fail(QStringLiteral("can't make the folder %1").arg(folder));
    // A page of 960 × 540 has the ratio 0.5625 and gives 960 × 540 pixels. One that is ten times
    // as high as wide would need 9600 rows; it gets 7680 and a width of 960 × 8 / 10 = 768, which
    // keeps its shape.
    const float ratio = presentation.pageSetup().height() / presentation.pageSetup().width();
    const QSize size = ratio <= highestRatio
                           ? QSize(pictureWidth, qRound(pictureWidth * ratio))
                           : QSize(qRound(pictureWidth * highestRatio / ratio), pictureWidth * highestRatio);
    int number = 0;
    // The names count from 1. The first picture that can't be written ends the job, and those
    // before it stay in the folder.
    for (_Slide* slide : presentation.slides().range()) {
        const QString path = QDir(folder).filePath(QStringLiteral("slide-%1.png").arg(++number));
        if (failed(drawing::exportSlide(*slide, path, "png", size)))
            return fail(QStringLiteral("can't write %1").arg(path));
    }
    return 0;
}

// Jobs that need no window.
int convert(const QString& path, const QString& saveAs, const QString& pictures)
{
    QString why;
    KPomraResApplySDK::getInstance()->registerKeptFonts();
    const std::unique_ptr<_Presentation> presentation = _Presentation::open(path, {}, &why);
    if (!presentation)
        return fail(QStringLiteral("%1: %2").arg(path, why));
    // The copy is saved first; if that fails, no pictures are made.
    if (!saveAs.isEmpty() &&
        failed(presentation->saveAs(saveAs, _Presentation::SaveAsDefault, _Presentation::FontsNotEmbedded, 0, &why)))
        return fail(QStringLiteral("%1: %2").arg(saveAs, why));
    return pictures.isEmpty() ? 0 : savePictures(*presentation, pictures);
}

// A script that goes well prints nothing; the toolkit's remarks on running without a desktop are no news to it.
void printUnlessAboutEnvironment(QtMsgType type, const QMessageLogContext& context, const QString& message)
{
    // While a picture is being read, only fatal messages get through.
    if (ovpt::PictureReading::isGoingOn() && type != QtFatalMsg)
        return;
    for (const char* remark : {"QStandardPaths: ", "This plugin does not support ", "Sandboxing disabled "})
        if (message.startsWith(QLatin1String(remark)))
            return;
    QTextStream(stderr) << qFormatLogMessage(type, context, message) << '\n';
}

// Decks, and with "--run" a script that is played without a screen.
int runWithWindows(int argc, char** argv)
{
    WindowedRun run;
    for (int i = 1; i < argc; ++i) {
        const QString argument = QString::fromLocal8Bit(argv[i]);
        // The script's name is taken along with the option, hence the ++i. A "--run" with nothing
        // behind it falls through to the refusal of unknown options.
        if (argument == QLatin1String("--run") && i + 1 < argc)
            run.script = QString::fromLocal8Bit(argv[++i]);
        else if (argument == QLatin1String("--beautify-document"))
            run.beautifiesDocument = true;
        else if (argument.startsWith(QLatin1String("--")))
            return fail(QStringLiteral("%1 is unknown; see --help").arg(argument));
        else
            run.decks.append(argument);
    }
    qInstallMessageHandler(printUnlessAboutEnvironment);
    // A platform that the caller has chosen stays; otherwise a script runs without a screen. Decks
    // alone leave the variable untouched.
    if (!run.script.isEmpty() && qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    return runWindowed(argc, argv, run);
}

// Whether the program is asked for something that it does without windows.
bool needsNoWindow(int argc, char** argv)
{
    const QStringList windowless{"--save-as", "--pictures", "--painter", "--help",
                                 "-h",        "--version",  "-v",        "--help-all"};
    // Each argument is cut at its first "=", so that "--save-as=x.pptx" is recognized as
    // "--save-as".
    for (int i = 1; i < argc; ++i)
        if (windowless.contains(QString::fromLocal8Bit(argv[i]).section('=', 0, 0)))
            return true;
    return false;
}

} // namespace

int main(int argc, char** argv)
{
    if (!needsNoWindow(argc, argv))
        return runWithWindows(argc, argv);

    qputenv("QT_QPA_PLATFORM", "offscreen");
    // Scripts read one line when something goes wrong, not the toolkit's remarks on the environment.
    QLoggingCategory::setFilterRules(QStringLiteral("default.warning=false"));
    qInstallMessageHandler(printUnlessAboutEnvironment);
    QGuiApplication application(argc, argv);
    QCoreApplication::setApplicationName(QStringLiteral("pando"));
    QCoreApplication::setApplicationVersion(QStringLiteral(PANDO_VERSION));

    QCommandLineParser parser;
    parser.setApplicationDescription(QStringLiteral("Shows and edits presentations."));
    const QCommandLineOption saveAs(QStringLiteral("save-as"),
                                    QStringLiteral("Save the presentation to <file> and end."), QStringLiteral("file"));
    const QCommandLineOption pictures(QStringLiteral("pictures"),
                                      QStringLiteral("Write a picture of each slide to <folder> and end."),
                                      QStringLiteral("folder"));
    parser.addHelpOption();
    parser.addVersionOption();
    // Declared here so that the help lists it. Without a windowless option, main() has gone to
    // runWithWindows() long before this.
    const QCommandLineOption run(QStringLiteral("run"),
                                 QStringLiteral("Play the steps of <script> in the application, without a screen."),
                                 QStringLiteral("script"));
    const QCommandLineOption painter(QStringLiteral("painter"),
                                     QStringLiteral("Paint the presentations that come on the standard input."));
    const QCommandLineOption beautify(QStringLiteral("beautify-document"),
                                      QStringLiteral("Open the presentation and offer it a new look."));
    parser.addOptions({saveAs, pictures, run, beautify, painter});
    parser.addPositionalArgument(QStringLiteral("deck"), QStringLiteral("The presentation."), QStringLiteral("[deck]"));
    // Answers --help and --version and refuses unknown options by ending the program, so the lines
    // below see only options declared above.
    parser.process(application);

    // Comes before the checks on decks, since the painter gets its decks from the standard input
    // and needs none named.
    if (parser.isSet(painter))
        return runPainter();
    const QStringList decks = parser.positionalArguments();
    if (!parser.isSet(saveAs) && !parser.isSet(pictures))
        return fail(QStringLiteral("name --save-as or --pictures; see --help"));
    if (decks.size() != 1)
        return fail(QStringLiteral("name one presentation; see --help"));
    return convert(decks.first(), parser.value(saveAs), parser.value(pictures));
}
