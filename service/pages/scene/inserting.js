// Pages that insert a new diagram: the preview of what will come, and the way from the click to its end.

import { call, on } from "../common/page.js";
import { element, showProgress } from "../common/parts.js";

// Hears how the next change of the slide ended.
let finished = () => {};
export const whenFinished = hear => (finished = hear);
on("applyTemplateFinished", answer => finished(answer.result));
on("downloadTemplateFailed", () => finished(false));
on("downloadFailedWithMessage", answer => answer.result !== "ok" && finished(false));

// `askPreview` and `insert` send what is chosen on the page. Pictures arrive at `showPictures`.
export function inserter(frame, { askPreview, insert }) {
    const { words } = frame;
    const preview = element("div", { className: "previews" });
    const progress = document.getElementById("progress");
    let isInserting = false;

    const end = (text, isProblem) => {
        isInserting = false;
        frame.setBusy(false);
        frame.say(text, isProblem);
    };
    const ask = () => {
        if (isInserting)
            return;
        showProgress(progress, undefined);
        frame.say(words.building);
        askPreview();
    };
    const cancel = () => {
        if (!isInserting)
            return frame.close();
        call("onCancelDownloadTemplate");
        end(words.hint);
        ask(); // something else may have been chosen meanwhile
    };
    const begin = () => {
        if (frame.busy)
            return;
        isInserting = true;
        frame.setBusy(true);
        frame.say(words.inserting);
        insert();
    };
    whenFinished(ok => {
        if (ok && isInserting)
            return frame.close();
        if (ok)
            return; // of a preview
        showProgress(progress, null);
        end(isInserting ? words.notInserted : words.noPreview, true);
    });
    const [, take] = frame.showActions({ text: words.cancel, run: cancel, stays: true },
                                       { text: words.insert, run: begin, primary: true });
    take.id = "insert";
    const showPictures = pictures => {
        preview.replaceChildren(...pictures.map(picture => element("img", { src: picture, alt: "" })));
        showProgress(progress, null);
        frame.say(words.hint);
    };
    return { preview, ask, showPictures };
}
