// The strip of designs below the slide. The application recognises the slide and matches; all offers are made from the
// slide as it was then, whatever has been applied since.

import { Offers, designsOf, uploadSlide } from "../common/offers.js";
import { call, callLater, log, on, show } from "../common/page.js";
import { addStates, element, fillRow, onEscape } from "../common/parts.js";
import { addOffers, choicesChannel, hasColors, inColors, nameOf, say, startPage, taskOf } from "./designs.js";
import { Frames } from "./frames.js";

const wholeSlide = ""; // the first tab
const lowestRow = 104; // pixels

// The features that may have a tab: the kind of shape that each works on, and how it selects that.
const features = {
    beautitable: { kind: "table", select: () => call("selectTableShape") },
    creativecutout: { kind: "pic", select: () => call("selectPicShape", { isCollage: false }) },
    creativecrop: { kind: "pic", select: () => call("selectPicShape", { isCollage: false }) },
    collage: { kind: "pic", select: () => call("selectPicShape", { isCollage: true }) },
    carousel: { kind: "pic", select: () => call("selectPicShape", { isCollage: true }) },
    texttodiagram: { kind: "text", select: () => callLater("getTextToDiagramInfo", { params: { isSelect: true } }) },
    beautivideo: {},
};

const find = id => document.getElementById(id);

let words = {};
let list;
let offers;
let slide; // all that holds until the application has another slide, or the user has changed this one
let shown; // the offers of one tab; answers for a former one are dropped
let isPaused = false;
let frames;

function newSlide(isBlank) {
    slide?.channel?.close();
    slide = {
        isBlank,
        since: Date.now(),
        style: null,
        keys: null,
        taskData: {},
        tabs: [wholeSlide],
        applied: [], // ids of designs, as the undo list has them
        position: 0, // so many of them are in effect
        chosen: null, // the id of the one on its way
        logoColors: null, // a scheme made of them, once the slide's logo is known
    };
    shown = { feature: wholeSlide };
    offers.clear();
    find("logo").hidden = find("crop").hidden = find("more").disabled = true;
    find("logoColors").checked = false;
    frames.hide();
    say("");
    showTabs();
    showApplied();
    show(isBlank ? "blank" : "loading");
}

function showTabs() {
    const tabs = slide.tabs.map(value => ({ value, text: nameOf(value) }));
    fillRow(find("features"), tabs, shown.feature, feature => showFeature(feature, true));
}

// Why there are no offers.
const reason = () => (shown.hasFailures ? "failed" : shown.collage ? "frame" : "empty");

function showApplied() {
    const id = slide.applied[slide.position - 1];
    offers.mark([...list.children].find(tile => tile.dataset.id === id) ?? null);
    find("original").disabled = slide.position === 0;
}

// The look that offers should fit: the slide's, else its nearest neighbour's, else the deck's own.
async function askStyle() {
    const info = await callLater("getMasterLayoutInfo");
    const near = info?.slidesScheme?.find(entry => entry.catAndTdx);
    if (near)
        return { [near.bSelectedSlide ? "curSlideStyleCatTdx" : "nearStyleCatTdx"]: near.catAndTdx };
    return info?.isOrgBlank ? { blankTdx: info.blankTdx } : { useSourceFormatType: 2 };
}

async function match({ feature, page }) {
    const answer = await callLater("requestMatchResult", {
        pageIndex: String(page + 1),
        feature,
        extParams: {
            ...slide.style,
            ...(feature === "creativecutout" && { features: [feature] }),
            ...(feature === "creativecrop" && { userSlideObjectKey: slide.keys?.slideObjKey }),
        },
    });
    if (answer?.result !== "ok")
        throw new Error(answer?.msg ?? "no answer");
    return answer.data ?? {};
}

// What the apply tasks need; known once a match has succeeded.
async function prepare(mine, matched) {
    const [supported, applyParams, { denyCrop }, { hasPic }, pictures, keys] = await Promise.all([
        ...["getSupportFeatures", "getApplyParams", "getDenyCrop", "hasPicture", "getReplacePics"].map(name => call(name)),
        slide.keys ?? uploadSlide(),
    ]);
    if (mine !== shown)
        return;
    if (!slide.keys) {
        slide.channel = choicesChannel(keys);
        slide.channel.onmessage = event => (slide.chosen = event.data);
    }
    slide.keys = keys;
    slide.taskData = { denyCrop, applyParams, ...(pictures?.data.length && { replacePics: pictures.data }) };
    if (mine.feature === wholeSlide) {
        const isSupported = name => supported.some(entry => entry.feature === name && entry.isSupport);
        slide.tabs = [wholeSlide, ...Object.keys(features).filter(name => isSupported(name) && matched.features?.includes(name))];
        showTabs();
    }
    find("denyCrop").checked = denyCrop;
    find("crop").hidden = !hasPic;
    find("more").disabled = false;
    lookForLogo(slide);
    await offers.begin(keys);
    if (mine.feature !== "collage")
        return;
    await frames.show(denyCrop);
    layOut();
}

// The answer comes when the colors have been found, which may be after the offers.
async function lookForLogo(mine) {
    if (mine.isLogoAsked)
        return;
    mine.isLogoAsked = true;
    const answer = await callLater("getLogoThemeColorList");
    mine.logoColors = answer?.logoThemeColors?.[0] ?? null;
    showLogoTick();
}

function showLogoTick() {
    find("logo").hidden = !slide.logoColors || !shown.designs?.some(hasColors);
}

const logoColors = () => (find("logoColors").checked && !find("logo").hidden ? slide.logoColors : null);

function addWished(designs) {
    const colors = logoColors();
    addOffers(offers, colors ? inColors(designs, colors) : designs);
    showApplied();
    if (offers.count === 0 && shown.more)
        return loadPage();
    show(offers.count > 0 ? "offers" : reason());
}

// The same designs, as the user wants them now: with the frames he has chosen in all places, or each with those that
// suit it best; in their own colors, or in those of his logo.
async function showAnew() {
    const mine = shown;
    const { collage } = mine;
    const places = [...new Map(mine.designs.map(design => [design.sid, design])).values()];
    slide.taskData.applyParams = { ...slide.taskData.applyParams, collage };
    await offers.begin(slide.keys);
    if (mine === shown)
        addWished(collage ? places.map(design => ({ ...design, collage })) : mine.designs);
}

async function showFeature(feature, selects) {
    if (slide.isBlank)
        return;
    const mine = (shown = { feature, page: 0, more: true, isLoading: true, hasFailures: false, designs: [] });
    offers.clear();
    frames.hide();
    layOut();
    say("");
    show("loading");
    if (selects)
        await features[feature]?.select?.();
    const style = slide.style ?? (mine === shown && (await askStyle()));
    if (mine !== shown)
        return;
    slide.style = style;
    mine.isLoading = false;
    loadPage();
}

async function loadPage() {
    const mine = shown;
    if (!mine.more || mine.isLoading || isPaused)
        return;
    mine.isLoading = true;
    try {
        const matched = await match(mine);
        if (mine === shown && mine.page === 0)
            await prepare(mine, matched);
        if (mine !== shown)
            return;
        const designs = designsOf(matched);
        mine.more = designs.length > 0 && ++mine.page * matched.totalNum < matched.count;
        mine.isLoading = false;
        mine.designs.push(...designs);
        showLogoTick();
        addWished(designs);
    } catch (error) {
        log("match", error.message);
        if (mine === shown && error.message !== "slide changed")
            show(["timeout", "network error"].includes(error.message) ? "offline" : "failed");
    }
}

function onSettled() {
    if (isPaused || shown.isLoading || !shown.page)
        return;
    if (offers.count === 0)
        return shown.more ? loadPage() : show(reason());
    if (slide.since && list.querySelector(".ready")) {
        call("firstViewLoadFinished", { web_start_time: String(slide.since), first_view_end_time: String(Date.now()) });
        slide.since = null;
    }
}

function onApplying(isApplying) {
    find("cancel").hidden = !isApplying;
    say(isApplying ? words.applying : "");
    if (isApplying)
        slide.chosen = list.querySelector(".applying").dataset.id;
}

function onProblem(what) {
    if (what === "offline" && !list.querySelector(".ready"))
        show("offline");
    else
        say(what === "offline" ? words.notArrived : words.notApplied, true);
}

async function onApplied(design) {
    showApplied();
    if (shown.feature === "collage")
        frames.update();
    if (!design.featureTypes?.includes("creativecrop"))
        return;
    await call("afterApplyCreativeCrop", { tdx: String(design.tdx) });
    call("selectCreativeCropShape");
}

function begin(isBlank) {
    isPaused = false;
    newSlide(isBlank);
    if (isBlank)
        call("showNewSlidePane");
    else
        showFeature(wholeSlide, false);
}

// What was undone before can't come back after it.
function remember(id) {
    slide.applied.splice(slide.position, Infinity, id);
    ++slide.position;
    showApplied();
}

const events = {
    afterApplyOnlineSlide(isApplied) {
        if (isApplied !== true)
            return;
        remember(slide.chosen);
        const isOwnLook = slide.chosen?.includes("|own|");
        call("setSmartBeautifyInfo", { feature_name: shown.feature || "smartlayout", smartlayouttype: isOwnLook ? 0 : 1 });
    },
    onUndoRedo({ undoRedoStep }) {
        slide.position -= undoRedoStep;
        showApplied();
        if (shown.feature === "collage")
            frames.update();
    },
    // The user has adjusted his collage on the slide: a step of its own, after which the offer is still the one he has.
    applyChangeEffect({ isChanged }) {
        list.classList.remove("resting");
        say("");
        if (isChanged)
            remember(slide.applied[slide.position - 1]);
        else
            showApplied();
    },
    onRematch() {
        if (isPaused)
            shown = { feature: shown.feature };
        else
            showFeature(shown.feature, false);
    },
    async onUpdateSmartBeautifyPane() {
        const kinds = (await call("getSelectionShapeType"))?.data?.shapeTypeInfo ?? {};
        const fitting = slide.tabs.filter(tab => features[tab]?.kind in kinds);
        if (fitting.length === 0 || fitting.includes(shown.feature) || offers.isApplying)
            return;
        showFeature(fitting[0], false);
        showTabs();
    },
    onHidePanel(news) {
        isPaused = true;
        offers.cancel();
        offers.endPreview();
        if (news?.isReloadPanel)
            newSlide(false);
        else if (shown.isLoading || list.hidden)
            shown = { feature: shown.feature };
    },
    onShowPanel() {
        const wasInterrupted = isPaused && !shown.page;
        isPaused = false;
        if (wasInterrupted)
            showFeature(shown.feature, false);
    },
    onReloadPanel({ tail }) {
        begin(tail === "dock_empty");
    },
};

// As many rows as have room. The tiles fill the height, and their width follows.
function layOut() {
    const gap = parseFloat(getComputedStyle(list).rowGap);
    const above = document.querySelector("header").offsetHeight + find("frames").offsetHeight;
    const height = window.innerHeight - above - 2 * gap - 12; // the scroll bar
    const rows = Math.min(3, Math.max(1, Math.floor((height + gap) / (lowestRow + gap))));
    list.style.setProperty("--rows", rows);
    list.style.setProperty("--row", `${Math.floor((height + gap) / rows - gap)}px`);
    call("setDragArea", { x: 0, y: 0, width: window.innerWidth, height: find("grip").offsetHeight });
}

function addControls() {
    const close = () => call("hideSmartMentPane");
    find("close").onclick = close;
    onEscape(() => (offers.isApplying ? offers.cancel() : close()));
    find("cancel").onclick = () => offers.cancel();
    find("original").onclick = () => offers.cancel().then(() => call("undoApply"));
    find("denyCrop").onchange = event => call("setDenyCrop", { denyCrop: event.target.checked });
    find("logoColors").onchange = showAnew;
    find("wholeDeck").onclick = () =>
        call("showFullTextChangeSkin", { webPage: 0, transferData: { transferData: { source: "smartmenu" } } });
    find("more").onclick = async () => {
        await offers.cancel();
        const { keys, style, taskData: { denyCrop, applyParams } } = slide;
        const applied = slide.applied[slide.position - 1] ?? "";
        const transferData = { ...keys, style, taskData: { denyCrop, applyParams }, pictureSize: offers.pictureSize, applied };
        call("openCustomBeautifyPane", { transferData: { ...transferData, colors: logoColors() } });
    };
    find("grip").onmousedown = () => call("dragWidget");
    list.addEventListener("wheel", event => (list.scrollLeft += event.deltaY), { passive: true });
    window.addEventListener("resize", layOut);
}

export function runPane() {
    list = find("offers");
    offers = new Offers(list, {
        task: design => taskOf(design, slide.taskData),
        cancelSlot: "cancelApply",
        progress: find("progress"),
        onDropped: (design, error) => (shown.hasFailures ||= !error.refused),
        onLastInSight: loadPage,
        onSettled,
        onApplying,
        onApplied,
        onProblem,
    });
    const choose = collage => {
        shown.collage = collage ?? undefined;
        showAnew();
    };
    frames = new Frames(choose, () => {
        list.classList.add("resting");
        say(words.adjusting);
    });
    addStates(list, () => showFeature(shown.feature, false));
    for (const id of ["blank", "frame"]) {
        const state = element("section", { id, className: "state", hidden: true }, element("strong"), element("span"));
        [state.firstChild.dataset.text, state.lastChild.dataset.text] = [`${id}Title`, `${id}Hint`];
        list.before(state);
    }
    addControls();

    const started = startPage().then(table => {
        words = table;
        layOut();
        begin(location.hash.includes("empty=true"));
    });
    for (const [name, listener] of Object.entries(events))
        on(name, news => started.then(() => listener(news)));
}
