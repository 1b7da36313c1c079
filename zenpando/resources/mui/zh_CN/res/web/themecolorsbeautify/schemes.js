// The colour schemes that are there without a connection. Pointing at one shows it on the slide, a click applies it.
(function () {
  'use strict';
  const element = function (tag, className, words) {
    const made = document.createElement(tag);
    made.className = className || '';
    if (words) made.textContent = words;
    return made;
  };
  let isDark = false;
  const argumentsFor = function (scheme) {
    return { method: 'ChangeColor', color: { color_scheme: scheme.colors }, style: isDark ? 3 : 1, callback: 'onPreview' };
  };
  window.onPreview = function () {};
  let timer = 0;

  function stop() {
    clearTimeout(timer);
    host.call('stopPreview');
  }

  function cardOf(scheme) {
    const card = element('button', 'card');
    const slide = element('span', 'slide', 'Aa');
    const bars = element('span', 'bars');
    scheme.colors.slice(4, 10).forEach(function (color) {
      bars.appendChild(element('i')).style.background = color;
    });
    slide.style.color = scheme.colors[isDark ? 1 : 0];
    slide.style.background = scheme.colors[isDark ? 2 : 1];
    slide.appendChild(bars);
    card.append(slide, element('span', 'name', scheme.name));
    const look = function () {
      clearTimeout(timer);
      timer = setTimeout(function () { host.call('preview', argumentsFor(scheme)); }, 150);
    };
    ['mouseenter', 'focus'].forEach(function (event) { card.addEventListener(event, look); });
    ['mouseleave', 'blur'].forEach(function (event) { card.addEventListener(event, stop); });
    card.addEventListener('click', function () {
      stop();
      host.call('apply', Object.assign(argumentsFor(scheme), { isRefreshThumb: true })).then(function (answer) {
        if (answer && answer.is_ok) host.call('closeWindow');
        else document.getElementById('message').textContent = text("The colors weren't changed.");
      });
    });
    return card;
  }

  function isSlideDark(slideIndex) {
    return host.call('getSlideThumbnail', { slideIndex: slideIndex, width: 32, height: 18, format: 'png' }).then(function (picture) {
      if (!picture) return false;
      const image = new Image();
      image.src = 'data:image/png;base64,' + picture;
      return image.decode().then(function () {
        const canvas = element('canvas');
        canvas.width = 32;
        canvas.height = 18;
        const context = canvas.getContext('2d');
        context.drawImage(image, 0, 0);
        const data = context.getImageData(0, 0, 32, 18).data;
        let light = 0;
        for (let at = 0; at < data.length; at += 4) light += 0.299 * data[at] + 0.587 * data[at + 1] + 0.114 * data[at + 2];
        return light / (data.length / 4) < 110;
      });
    });
  }

  // Only when the current slide is, and most of a few others: titles often have another ground than the rest.
  function isDeckDark() {
    return host.call('getSlideIndex').then(isSlideDark).then(function (dark) {
      if (!dark) return false;
      return host.call('getSlideCount').then(function (count) {
        const asked = Math.min(count, 5);
        const slides = [];
        for (let at = 0; at < asked; at++) slides.push(isSlideDark(1 + Math.floor((at + 0.5) * count / asked)));
        return Promise.all(slides).then(function (answers) { return answers.filter(Boolean).length * 2 > asked; });
      });
    }).catch(function () { return false; });
  }

  function load() {
    const kinds = [['custom', 'My schemes'], ['local', 'Built-in']];
    isDeckDark().then(function (dark) {
      isDark = dark;
      return Promise.all(kinds.map(function (kind) {
        return host.call('getSystemColorScheme', { colorSchemeType: kind[0] });
      }));
    }).then(function (answers) {
      const schemes = document.getElementById('schemes');
      schemes.textContent = '';
      answers.forEach(function (answer, at) {
        if (!answer || !answer.data) return;
        const cards = element('div', 'cards');
        answer.data.forEach(function (scheme) { cards.appendChild(cardOf(scheme)); });
        schemes.append(element('h2', '', text(kinds[at][1])), cards);
      });
    });
  }

  document.getElementById('again').onclick = function () { host.call('reloadOnlineWebDialog'); };
  document.addEventListener('keydown', function (event) {
    if (event.key === 'Escape') host.call('closeWindow');
  });
  host.on('notifyDisplay', load);
  load();
})();
