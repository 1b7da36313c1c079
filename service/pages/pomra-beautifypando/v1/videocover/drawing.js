// Small pictures of covers, as the application will paint them on the slide.

const videoWidth = 460; // pixels: as wide as videos usually are
const margin = 10;

// Null for no address and for what is no picture.
export async function loadPicture(address) {
    if (!address)
        return null;
    const picture = new Image();
    picture.src = address;
    try {
        await picture.decode();
        return picture;
    } catch {
        return null;
    }
}

// `style.button`: its picture, three times as fine as it shows.
export function drawCover(canvas, poster, style, text) {
    const paper = canvas.getContext("2d");
    const scale = canvas.width / videoWidth;
    paper.scale(scale, scale);
    const [width, height] = [videoWidth, canvas.height / scale];
    paper.fillStyle = "#59636e";
    paper.fillRect(0, 0, width, height);
    if (poster)
        paper.drawImage(poster, 0, 0, width, height);
    if (style.filter?.color) {
        paper.globalAlpha = Number(style.filter.transparency);
        paper.fillStyle = `#${style.filter.color}`;
        paper.fillRect(0, 0, width, height);
        paper.globalAlpha = 1;
    }

    const place = (code, w, h) => [
        /^l/.test(code) ? margin : /r/.test(code) ? width - margin - w : (width - w) / 2,
        /t$/.test(code) ? margin : /b$/.test(code) ? height - margin - h : (height - h) / 2,
    ];
    let button = { x: width / 2, y: height / 2, w: 0, h: 0 };
    if (style.button) {
        const [w, h] = [style.button.width / 3, style.button.height / 3];
        const [x, y] = place(style.btn.btn_pos, w, h);
        button = { x, y, w, h };
        paper.drawImage(style.button, x, y, w, h);
    }
    if (!style.font)
        return;

    const size = (Number(style.font.size) * 96) / 72;
    paper.font = `${size}px ${getComputedStyle(document.body).fontFamily}`;
    paper.fillStyle = "#ffffff";
    paper.textBaseline = "middle";
    if (!style.filter) {
        paper.shadowColor = "rgba(0, 0, 0, 0.6)";
        paper.shadowBlur = 4;
    }
    const [left, right] = [button.x - margin, width - margin - button.x - button.w];
    const side = style.font.rel_btn_pos;
    const most = style.font.rel_video_pos ? width - 2 * margin
        : side === "l" ? left - margin : side === "r" ? right - margin : 2 * Math.min(left, right) + button.w;
    while (paper.measureText(text).width > most && text.length > 1)
        text = `${text.replace(/…$/, "").slice(0, -1)}…`;
    const w = paper.measureText(text).width;
    const h = size * 1.3;
    const gap = Number(style.font.rel_btn_dist ?? margin);
    const beside = {
        t: [button.x + (button.w - w) / 2, button.y - gap - h],
        b: [button.x + (button.w - w) / 2, button.y + button.h + gap],
        l: [button.x - gap - w, button.y + (button.h - h) / 2],
        r: [button.x + button.w + gap, button.y + (button.h - h) / 2],
    };
    const [x, y] = style.font.rel_video_pos ? place(style.font.rel_video_pos, w, h) : beside[style.font.rel_btn_pos];
    paper.fillText(text, x, y + h / 2);
}
