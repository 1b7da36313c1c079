// The window of scene pages. Its address names the page: #/null, #/sectionTitle, #/timeline ... Each is a module here.

import { call, log, on, show, start } from "../common/page.js";
import { addStates, onEscape } from "../common/parts.js";
import { frame } from "./frame.js";

const modules = {
    null: "./matching.js",
    sectionTitle: "./pageanimation.js",
    endPage: "./pageanimation.js",
    normal: "./diagram.js",
    timeline: "./timeline.js",
    numdgm: "./numbers.js",
    smartTable: "./table.js",
    preview: "./preview.js",
};

const find = id => document.getElementById(id);
const key = location.hash.replace(/^#\//, "").split(/[/?]/)[0];

async function open(page) {
    show("loading");
    try {
        await page.open(frame, key);
    } catch (error) {
        log("error", error.message);
        show(error instanceof TypeError ? "offline" : "failed");
    }
}

async function begin() {
    const page = await import(modules[key] ?? modules.null);
    addStates(frame.content, () => open(page));
    frame.words = await start(page.texts);
    frame.inserts = Boolean((await call("getTransferData"))?.inserts);
    find("title").textContent = frame.inserts ? (frame.words.insertTitle ?? frame.words.title) : frame.words.title;
    document.title = find("title").textContent;
    find("close").title = frame.words.close;
    find("close").setAttribute("aria-label", frame.words.close);
    find("close").onclick = frame.close;
    onEscape(frame.close);

    // The window has no frame: it is moved by its head.
    const head = find("head").getBoundingClientRect();
    call("setDragArea", { x: head.x, y: head.y, width: head.width - 48, height: head.height });
    call("webLoadFinish");
    call("showView");
    for (const event of ["onTransaction", "onTransactionUndo"])
        on(event, () => page.refresh?.(frame, key));
    await open(page);
}

begin();
