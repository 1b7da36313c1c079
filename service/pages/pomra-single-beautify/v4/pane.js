// The pane beside the slide: one column of designs, which follows the user from slide to slide.

import { call, callLater, log, post, show } from "/beautifypando/common/page.js";
import { addStates, element, mark, onEscape, showProgress } from "/beautifypando/common/parts.js";
import { fetchSets, screenTypeOf, slidesOf, slideTile, usualCount } from "/beautifypando/newslide/catalogue.js";
import { SlideDesigns } from "./slidedesigns.js";

const mostNewSlides = 12;
const previewDelay = 120; // a pointer that only passes over a design shows nothing
const keepsOffers = !location.pathname.startsWith("/single/"); // after an apply the designs for the user's slide stay

const find = id => document.getElementById(id);

export function build(body) {
    const title = element("span");
    title.dataset.text = "keepLook";
    const cancel = element("button", { id: "cancel", hidden: true });
    cancel.dataset.text = "cancel";
    body.append(
        element("header", {},
            element("label", { id: "look" }, element("input", { id: "keepLook", type: "checkbox" }), title),
            element("div", { id: "cards" }),
        ),
        element("main", { id: "designs", className: "content tiles", hidden: true }),
        element("div", { id: "progress", className: "progress", hidden: true }),
        element("footer", { hidden: true }, element("p", { id: "message" }), cancel),
    );
    find("message").setAttribute("role", "status");
    addStates(find("designs"), () => retry());
    const blank = element("section", { id: "blank", className: "state", hidden: true }, element("strong"), element("span"));
    ["blankTitle", "blankHint"].forEach((key, i) => (blank.children[i].dataset.text = key));
    const more = element("button", { id: "moreSlides", onclick: () => call("popupNewSlideWidget") });
    more.dataset.text = "newSlides";
    const slides = element("div", { className: "tiles" });
    slides.setAttribute("role", "listbox");
    find("designs").before(blank, element("section", { id: "newSlides", hidden: true }, more, slides));
}

let retry = () => {};

export function run(words) {
    const list = find("designs");
    let applying = null; // a tile
    let previewTimer = 0;
    let hasPreview = false;
    let newKind = null;

    const say = (text, isProblem = false) => {
        find("message").textContent = text;
        find("message").classList.toggle("problem", isProblem);
        document.querySelector("footer").hidden = !text;
    };

    const keepsLook = () => find("keepLook").checked;

    const designs = new SlideDesigns(list, {
        label: words.design,
        async pictures(ids, slide) {
            const answer = await post("/beautify/single/v1/preview", {
                position: "single_slide_beautify",
                template_sids: ids,
                encrypted_slide: slide.secret,
                encrypted_aes_key: slide.key,
                follow_user_layout: keepsLook(),
            });
            return answer.items;
        },
        choose: apply,
        point(picture) {
            clearTimeout(previewTimer);
            if (picture && !applying)
                previewTimer = setTimeout(() => {
                    hasPreview = true;
                    callLater("previewWithPic", { picFileUrl: picture });
                }, previewDelay);
            else if (hasPreview)
                call("cancelPreview");
            hasPreview = false;
        },
        onState(name) {
            show(name);
            find("look").hidden = name !== "designs";
            showNewSlides(["blank", "empty"].includes(name) ? designs.slide.kind : null);
        },
        onSlide(slide) {
            end();
            say("");
            find("keepLook").checked = slide.kind === "text";
            showCards();
        },
    });
    retry = () => designs.retry();

    // Where the slide itself gives nothing to choose from: others of its kind, in the deck's own look. Null: none.
    async function showNewSlides(kind) {
        newKind = kind;
        find("newSlides").hidden = !kind;
        const row = document.querySelector("#newSlides .tiles");
        row.replaceChildren();
        if (!kind)
            return;
        try {
            const sets = await fetchSets(screenTypeOf(window.PresInfos?.slideSize));
            if (newKind !== kind || row.firstChild)
                return;
            const slides = slidesOf(sets, kind, usualCount(sets, kind)).slice(0, mostNewSlides);
            row.append(...slides.map(({ set, slide }) => {
                const made = slideTile(set, slide);
                const wishes = { isUserColor: true, isUserFont: true, isUserLayout: true };
                made.onclick = () => call("insertSlides", { download_mbs: [{ id: slide.sid, ...wishes }], entrance: "beautify_slide" });
                return made;
            }));
        } catch (error) {
            log("new slides", error.message); // the button is still there
        }
    }

    function showBusy(tile, isBusy) {
        list.setAttribute("aria-busy", isBusy);
        tile.classList.toggle("applying", isBusy);
        showProgress(find("progress"), isBusy ? undefined : null);
        find("cancel").hidden = !isBusy;
        find("keepLook").disabled = isBusy;
    }

    function end() {
        if (applying)
            showBusy(applying, false);
        applying = null;
    }

    async function apply(item, tile) {
        if (applying)
            return;
        call("cancelPreview");
        const mine = (applying = tile);
        showBusy(tile, true);
        say(words.applying);
        const design = { id: item.id, follow_user_layout: keepsLook() };
        const { result } = keepsOffers
            ? await callLater("beautifySlideWithTheme", { beautifySingle: design })
            : await callLater("applyWithDoc", design);
        if (applying !== mine)
            return;
        end();
        if (result.errorCode !== 0)
            return say(result.errorCode === 2 ? words.notFitting : words.notApplied, true);
        mark(list, tile);
        say(words.applied);
    }

    function cancel() {
        if (applying)
            call("cancelApply");
        end();
        say("");
    }

    // Features for single objects of the slide that the application has a pane for.
    async function showCards() {
        const kinds = ["Picture", "SmartDiagram", "Table", "Chart", "WordArt", "TextBox"];
        const [supported, info] = await Promise.all([call("getFunctionSupport"), call("getObjectBeautifyCardInfo")]);
        const shown = supported?.includes("ObjectBeautifyCard") ? info.existShapeList : [];
        const cards = shown.filter(kind => supported.includes(kinds[kind])).map(kind => {
            const card = element("button", {}, words.objects[kinds[kind]]);
            card.addEventListener("click", async () => {
                const { is_ok: isOpen } = await call("turnToPomraFeaturePage", { featureType: kind });
                say(isOpen ? "" : words.notOpened, !isOpen);
            });
            return card;
        });
        find("cards").replaceChildren(...cards);
    }

    find("keepLook").addEventListener("change", () => designs.showAnew());
    find("cancel").addEventListener("click", cancel);
    onEscape(() => applying && cancel());
    designs.listen();
    call("webLoadFinish");
    call("showView");
    call("onScriptReady");
}
