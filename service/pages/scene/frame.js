// What all pages of this window share: where they draw, what they say, how they wait. A page exports `texts`,
// `open(frame)`, which draws and may be called again, and perhaps `refresh(frame)` for what the user does on the slide.

import { call, log, on, show, start } from "../common/page.js";
import { addStates, element, onEscape, showProgress } from "../common/parts.js";

const find = id => document.getElementById(id);

export const frame = {
    content: find("content"),
    words: {},
    inserts: false, // else the page edits what the slide shows
    busy: false,

    say(text, isProblem = false) {
        find("message").textContent = text;
        find("message").classList.toggle("problem", isProblem);
    },

    // While it is on, the page takes no choices. `percent`: undefined while none is known.
    setBusy(on, percent) {
        frame.busy = on;
        showProgress(find("progress"), on ? percent : null);
        frame.content.setAttribute("aria-busy", String(on));
        for (const button of find("actions").children)
            if (!button.dataset.stays)
                button.disabled = on || button.dataset.off === "true";
    },

    // Buttons at the foot, from [{ text, run, primary, stays }]. Answers them.
    showActions(...actions) {
        const buttons = actions.map(({ text, run, primary, stays }) => {
            const button = element("button", { className: primary ? "primary" : "", onclick: () => run() }, text);
            if (stays)
                button.dataset.stays = "true"; // also while the page is busy
            return button;
        });
        find("actions").replaceChildren(...buttons);
        return buttons;
    },

    enable(button, isOn) {
        button.dataset.off = String(!isOn);
        button.disabled = !isOn || frame.busy;
    },

    ready() {
        show("content");
    },

    // A part of the page with a heading.
    section(title, ...children) {
        return element("section", { className: "part" }, element("h2", {}, title), ...children);
    },

    close: () => call("closeWindow"),
};

// Runs a request of the page. What can't be reached shows the page for that; else the page says that it failed.
export async function attempt(work) {
    try {
        return await work();
    } catch (error) {
        log("error", error.message);
        if (error instanceof TypeError)
            show("offline");
        else
            frame.say(frame.words.failedHint, true);
        return undefined;
    }
}

// The next event of one of these names, as { name, data }.
export function nextEvent(...names) {
    return new Promise(resolve => names.forEach(name => waiting.set(name, [...(waiting.get(name) ?? []), resolve])));
}

const waiting = new Map();
export function tellEvents(...names) {
    for (const name of names)
        on(name, data => {
            const listeners = waiting.get(name) ?? [];
            waiting.delete(name);
            listeners.forEach(listener => listener({ name, data }));
        });
}

async function draw(page, key) {
    show("loading");
    try {
        await page.open(frame, key);
    } catch (error) {
        log("error", error.message);
        show(error instanceof TypeError ? "offline" : "failed");
    }
}

// Shows a page in the window. `key` is the part of the address that names it.
export async function openPage(page, key = "") {
    addStates(frame.content, () => draw(page, key));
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
    await draw(page, key);
}
