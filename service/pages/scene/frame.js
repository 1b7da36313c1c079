// What all pages of this window share: where they draw, what they say, how they wait. scene.js opens one by its name;
// it exports `texts` and `open(frame)`, which draws and may be called again.

import { call, log, on, show } from "../common/page.js";
import { element, showProgress } from "../common/parts.js";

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
