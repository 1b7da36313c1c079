// The window: the designs for the current slide, large; and themes that give the whole presentation a new look.

import { call, callLater, log, post, show, showPicture } from "/beautifypando/common/page.js";
import { addStates, element, fillRow, onEscape, showProgress, tile } from "/beautifypando/common/parts.js";
import { SlideDesigns } from "./slidedesigns.js";

const find = id => document.getElementById(id);
let retry = () => {};

function labelled(tag, id, key, properties = {}) {
    const made = element(tag, { id, ...properties });
    made.dataset.text = key;
    return made;
}

export function build(body) {
    const keepLook = element("label", { id: "look" }, element("input", { id: "keepLook", type: "checkbox" }),
        labelled("span", "", "keepLook"));
    body.append(
        element("header", {},
            labelled("h1", "title", "beautify"),
            element("nav", { id: "tabs", className: "tabs" }),
            element("span", { className: "space" }),
            labelled("button", "signIn", "signIn", { hidden: true }),
            element("button", { id: "close", className: "sign" }, "✕"),
        ),
        element("div", { id: "bar" }, labelled("p", "hint", ""), keepLook),
        element("main", { id: "designs", className: "content tiles", hidden: true }),
        element("main", { id: "themes", className: "content tiles", hidden: true }),
        element("div", { id: "progress", className: "progress", hidden: true }),
        element("footer", { hidden: true }, element("p", { id: "message" }), labelled("button", "cancel", "cancel", { hidden: true })),
    );
    find("message").setAttribute("role", "status");
    find("themes").setAttribute("role", "listbox");
    addStates(find("designs"), () => retry());
    const blank = element("section", { id: "blank", className: "state", hidden: true }, labelled("strong", "", "blankTitle"),
        labelled("span", "", "blankHint"));
    find("designs").before(blank);
}

export function run(words) {
    let tab = "slide";
    let state = "loading"; // of the designs, also while the other tab is in front
    let themes = null;
    let applying = null;
    let asked = Promise.resolve(); // the application answers one question for pictures at a time

    const say = (text, isProblem = false) => {
        find("message").textContent = text;
        find("message").classList.toggle("problem", isProblem);
        document.querySelector("footer").hidden = !text;
    };

    const showBusy = made => {
        for (const list of [find("designs"), find("themes")])
            list.setAttribute("aria-busy", Boolean(made));
        document.querySelector(".applying")?.classList.remove("applying");
        made?.classList.add("applying");
        showProgress(find("progress"), made ? undefined : null);
        find("cancel").hidden = !made;
    };

    const designs = new SlideDesigns(find("designs"), {
        label: words.design,
        async pictures(ids, slide) {
            const question = { template_sids: ids, follow_user_layout: find("keepLook").checked };
            // A question that was dropped, since the user has stopped something else, has an empty answer.
            for (let tries = 0; tries < 3 && slide === designs.slide; ++tries) {
                asked = asked.then(() => callLater("preview", question));
                const { result } = await asked;
                if (result.result === "ok")
                    return result.data.items;
                log("preview", result.msg ?? "no answer");
            }
            throw new Error("no pictures");
        },
        choose: applyDesign,
        onState(name) {
            state = name;
            showTab();
        },
        onSlide(slide) {
            asked = Promise.resolve();
            find("keepLook").checked = slide.kind === "text";
        },
    });

    function showTab() {
        const isSlide = tab === "slide";
        find("hint").textContent = isSlide ? words.slideHint : words.deckHint;
        find("look").hidden = !isSlide || state !== "designs";
        if (isSlide)
            show(state);
    }

    async function applyDesign(item, made) {
        if (applying)
            return;
        const mine = (applying = made);
        showBusy(made);
        say(words.applying);
        const { result } = await callLater("download", {
            id: item.id,
            cancelDownload: false,
            follow_user_layout: find("keepLook").checked,
            postInfo: { resource_id: item.id, resource_type: "beauty_slide", resource_name: item.name },
        });
        if (applying === mine)
            end(result.errorCode === 2 ? words.notFitting : result.errorCode ? words.notApplied : "");
    }

    function end(problem) {
        applying = null;
        showBusy(null);
        say(problem, true);
        if (!problem)
            call("hideWindow");
    }

    // --- the whole presentation ---

    async function showThemes() {
        if (themes)
            return show("themes");
        show("loading");
        try {
            const deck = await call("getRecommendData");
            const { items } = await post("/deliver/meta/v1/rec", { position: "AUTOAIQXRLZTMB880", offset: 0, limit: 40, ...deck });
            themes = items;
            find("themes").replaceChildren(...items.map(theme => {
                const made = tile({ name: theme.name });
                showPicture(made.querySelector("img"), theme.theme_mb_data.cover_pic);
                made.addEventListener("click", () => applyTheme(theme, made));
                return made;
            }));
            if (tab === "deck")
                show(items.length > 0 ? "themes" : "empty");
        } catch (error) {
            log("themes", error.message);
            if (tab === "deck")
                show(error instanceof TypeError ? "offline" : "failed");
        }
    }

    async function applyTheme(theme, made) {
        if (applying)
            return;
        const mine = (applying = made);
        showBusy(made);
        say(words.fetching);
        try {
            const record = await post("/proxy/download/download/adapter/v1/theme_mb", { ids: [{ id: theme.id }] });
            if (applying !== mine)
                return;
            record.lists[0].checkLocal = true;
            record.templateInfo = { resource_id: theme.id, resource_name: theme.name, file_type: theme.file_type };
            const { result } = await callLater("beautifySlideWithTheme", {
                themeTemplateInfo: { templateInfo: record, fonts: { lists: record.lists[0].extra?.font_list ?? [] } },
                beautifySingle: { templateSid: Array(4).fill(theme.id), follow_user_layout: false },
            });
            if (applying === mine)
                end(result.errorCode === 0 ? "" : words.notApplied);
        } catch (error) {
            log("theme", error.message);
            if (applying === mine)
                end(words.notArrived);
        }
    }

    // --- the window ---

    async function showSignIn() {
        find("signIn").hidden = (await call("checkUserLogin")) !== false;
    }

    function cancel() {
        if (!applying)
            return;
        applying = null;
        showBusy(null);
        say("");
        call("onCancelDownloadTemplate");
    }

    retry = () => (tab === "slide" ? designs.retry() : showThemes());
    const tabs = [{ value: "slide", text: words.thisSlide }, { value: "deck", text: words.wholeDeck }];
    fillRow(find("tabs"), tabs, tab, value => {
        tab = value;
        say("");
        showTab();
        if (tab === "deck")
            showThemes();
    });
    find("close").title = words.close;
    find("close").setAttribute("aria-label", words.close);
    find("close").addEventListener("click", () => {
        cancel();
        call("hideWindow");
    });
    find("cancel").addEventListener("click", cancel);
    find("keepLook").addEventListener("change", () => designs.showAnew());
    find("signIn").addEventListener("click", async () => {
        await callLater("checkLogin");
        showSignIn();
    });
    onEscape(() => (applying ? cancel() : call("hideWindow")));
    new ResizeObserver(() =>
        call("setDragArea", { x: 0, y: 0, width: find("title").offsetWidth + 24, height: find("bar").offsetTop })).observe(find("title"));
    showTab();
    showSignIn();
    designs.listen();
    call("webLoadFinish");
    call("showView");
    call("onScriptReady");
}
