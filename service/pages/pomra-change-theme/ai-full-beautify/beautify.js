// Beautifies the whole deck while the user watches: the slides are read, take a theme, and get a design each. Then he
// changes what he likes. Save, Save As and Quit are buttons of the window around this page.

import { call, log, on, start } from "/beautifypando/common/page.js";
import { element, mark, onEscape, showProgress } from "/beautifypando/common/parts.js";
import * as looks from "./looks.js";
import * as slides from "./slides.js";
import { texts } from "./texts.js";

const find = id => document.getElementById(id);
const address = new URLSearchParams(location.search);
const NewTheme = 0;
const KeepTheme = 1;

let words = texts.en;
let mode = NewTheme;
let step = "reading"; // "offered", "matching", "thematizing", "beautifying", "done"
let isPrepared = false; // the slides stand on standard layouts
let isReadingLost = false;
let designed = new Set(); // numbers of slides; some are told of twice
let busy = false; // with one change

const isRunning = () => ["matching", "thematizing", "beautifying"].includes(step);

function say(text, isProblem = false) {
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
}

function showStep() {
    const share = { matching: undefined, thematizing: undefined, beautifying: (100 * designed.size) / slides.count() };
    showProgress(find("progress"), isRunning() ? share[step] : null);
    find("stop").hidden = !isRunning();
    find("start").disabled = isRunning() || (mode === KeepTheme && !isPrepared) || isReadingLost;
    for (const button of find("modes").children)
        button.disabled = isRunning();
}

function enter(next, text, isProblem = false) {
    step = next;
    say(text, isProblem);
    find("retry").hidden = true;
    showStep();
}

// --- the run ---

function showModes() {
    const buttons = [["newTheme", NewTheme], ["keepTheme", KeepTheme]].map(([name, value]) => {
        const button = element("button", {}, element("strong", {}, words[name]), element("span", {}, words[`${name}Hint`]));
        button.setAttribute("role", "radio");
        button.dataset.value = value;
        button.addEventListener("click", () => {
            mode = value;
            mark(find("modes"), button);
            showStep();
        });
        return button;
    });
    find("modes").replaceChildren(...buttons);
    mark(find("modes"), buttons[mode]);
}

function analyze() {
    isReadingLost = false;
    enter("reading", words.reading);
    call("analyze");
}

function begin() {
    designed = new Set();
    slides.setFailed([]);
    slides.showSide("after");
    enter("matching", words.matching);
    slides.setWorking(Array.from({ length: slides.count() }, (_, index) => index + 1), true);
    call("start", { applyThemeBeautify: mode });
}

const hasResult = async () => (await call("finish")) === "true";

async function finish(failedPages) {
    endWork();
    slides.setFailed(failedPages);
    const nothing = !(await hasResult());
    enter("done", nothing ? words.nothingFits : failedPages.length ? words.someFailed(failedPages) : words.ready);
    looks.open();
}

function endWork() {
    slides.setWorking(Array.from({ length: slides.count() }, (_, index) => index + 1), false);
}

async function stop() {
    await call("stop");
    endWork();
    await slides.fetchAgain();
    enter("offered", (await hasResult()) ? words.stopped : words.stoppedEarly);
}

function fail(message) {
    endWork();
    const isReading = step === "reading";
    isReadingLost = isReading;
    const offline = message === "network error";
    enter("offered", isReading ? words.noTheme : offline ? words.offline : words.failed, true);
    find("retry").hidden = false;
    find("retry").onclick = isReading ? analyze : begin;
}

const onStatus = {
    recognizeFinished: () => step === "reading" && say(words.preparing),
    standardLayoutFinished: () => {
        isPrepared = true;
        if (step === "reading")
            enter("offered", "");
        showStep();
    },
    thematizing: () => enter("thematizing", words.thematizing),
    beautifying: () => enter("beautifying", words.beautifying(0, slides.count())),
    finished: event => event.beautifyFailPages && finish(event.beautifyFailPages),
    failed: event => fail(event.message),
    pageready: event => {
        slides.renew(event.index, event.path);
        if (step !== "beautifying")
            return;
        slides.setWorking([event.index], false);
        designed.add(event.index);
        enter(step, words.beautifying(designed.size, slides.count()));
    },
    flashwindow: () => say(words.flash),
    saving: async event => {
        find("veil").hidden = event.progress !== "started";
        find("veil").lastChild.textContent = words.saving;
        if (event.progress === "started" && isRunning()) { // the window has stopped the run
            endWork();
            enter("offered", "");
            slides.fetchAgain();
        }
        if (event.progress === "finished")
            say(words.saved);
        if (event.progress === "failed")
            say((await hasResult()) ? words.notSaved : words.nothingToSave, true);
    },
    close: event => (document.body.style.opacity = event.type === "display" ? 0.5 : ""),
};

// --- afterwards, one change at a time ---

async function change(work, numbers) {
    if (busy || step !== "done")
        return false;
    busy = true;
    find("looks").setAttribute("aria-busy", true);
    say(words.changing);
    showProgress(find("progress"), undefined);
    const ok = await work().catch(error => log("error", error.message) ?? false);
    await slides.fetchAgain(numbers);
    slides.showSide("after");
    call("finish");
    showProgress(find("progress"), null);
    say(ok ? words.changed : words.notChanged, !ok);
    find("looks").removeAttribute("aria-busy");
    busy = false;
    return ok;
}

// The first slide may be there before anything else.
function takeFirstPicture() {
    const take = picture => picture && !find("large").src && (find("large").src = picture);
    take(window.thumbnail);
    Object.defineProperty(window, "thumbnail", { set: take });
}

looks.addLookStates();
start(texts).then(async table => {
    words = table;
    showModes();
    looks.setUp(words, change);
    on("statusChanged", event => onStatus[event.status]?.(event));
    find("start").addEventListener("click", begin);
    find("stop").addEventListener("click", stop);
    onEscape(() => call("closeWindow"));
    await call("webLoadFinish");
    takeFirstPicture();
    enter("reading", words.reading);
    call("renderingSlideThumbnail", { rendering_type: 5 });
    const pictures = slides.begin(words, Number(address.get("page_count")), Number(address.get("page_ratio")) || 16 / 9, looks.showSlide);
    if ((await call("isBlankDoc")) === "false") {
        mode = KeepTheme;
        showModes();
    }
    analyze();
    await pictures;
    call("renderingSlideThumbnail", { rendering_type: 1 });
    call("renderingSlideThumbnail", { rendering_type: 6 });
});
