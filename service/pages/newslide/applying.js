// One change at a time, chosen among tiles: which one is under way, how far it is, and how it ended.

import { call, on } from "../common/page.js";
import { element, onEscape, showProgress } from "../common/parts.js";
import { pausePreviews, resumePreviews } from "./previews.js";

export const message = element("p", { id: "message" });
export const progress = element("div", { className: "progress", hidden: true });
message.setAttribute("role", "status");

export let applying = null; // the tile

export function say(text, isProblem = false) {
    message.textContent = text;
    message.classList.toggle("problem", isProblem);
}

export function setApplying(chosen) {
    applying?.classList.remove("applying");
    (chosen ?? applying)?.parentElement?.setAttribute("aria-busy", String(Boolean(chosen)));
    applying = chosen;
    applying?.classList.add("applying");
    showProgress(progress, chosen ? undefined : null);
}

export function beginApplying(button) {
    pausePreviews();
    setApplying(button);
    say("");
}

let end = () => {};
export const endApplying = isDone => end(isDone); // of a change that answered by itself

// `applied` hears of each end that the document has told, with the tile.
export function followApplying(words, applied) {
    const stop = text => {
        setApplying(null);
        say(text, Boolean(text));
        resumePreviews();
    };
    end = isDone => {
        const button = applying;
        if (!button)
            return;
        stop(isDone ? "" : words.notChanged);
        applied(button, isDone);
    };
    on("updateDownloadPercent", answer => applying && showProgress(progress, answer.result));
    on("applyTemplateFinished", answer => end(answer.result));
    on("downloadTemplateFailed", () => applying && stop(words.failed));
    on("downloadFailedWithMessage", answer => applying && answer.result !== "ok" && stop(words.failed));
    // The popup keeps its page when it closes. Hidden, the page hears no end of what was under way.
    document.addEventListener("visibilitychange", () => (document.hidden ? call("finishCommand") : setApplying(null)));
    onEscape(() => call("closeWindow"));
}
