// Pictures of the user's own slide as it would be, made by the application one after the other.

import { call, on, showPicture } from "../common/page.js";

let waiting = [];
let current = null;
let paused = false;

function next() {
    if (paused || current || !waiting.length)
        return;
    current = waiting.shift();
    call("getIntelligentLayoutPreviewThumb", { width: 480, height: current.height, ...current.request });
}

function end(address) {
    const done = current;
    current = null;
    done?.take(address);
    next();
}

on("onGetIntelligentLayoutPreviewThumb", answer => end(answer.result));
on("downloadTemplateFailed", () => current && end(""));
on("downloadFailedWithMessage", answer => current && answer.result !== "ok" && end(""));

// `take` gets the picture's address, or "" when the slide can't be had so.
export function preview(request, height, take) {
    waiting.push({ request, height, take });
    next();
}

export function forgetPreviews() {
    waiting = [];
    if (current)
        call("onCancelDownloadPreview");
    current = null;
}

// While a choice is applied, all news are about that.
export function pausePreviews() {
    paused = true;
    if (!current)
        return;
    waiting.unshift(current);
    current = null;
    call("onCancelDownloadPreview");
}

export function resumePreviews() {
    paused = false;
    next();
}

export function showIn(tile, address) {
    tile.classList.add("ready");
    showPicture(tile.querySelector("img"), address);
}

// Each page of this folder has a style sheet of its own name.
export function useStyles(name) {
    const link = Object.assign(document.createElement("link"), { rel: "stylesheet", href: `${name}.css` });
    document.head.append(link);
    return new Promise(done => (link.onload = link.onerror = done));
}
