// What the application calls in the download windows. A page may name its work in the "data-work" of its body.
(function () {
  'use strict';
  const element = function (id) { return document.getElementById(id); };
  const work = document.body.dataset.work;

  // One view at a time: parts that it doesn't name are hidden.
  function show(title, parts, reason) {
    ['ring', 'bar', 'percent', 'reason', 'again'].filter(element).forEach(function (id) {
      element(id).hidden = !parts.includes(id);
    });
    element('title').textContent = title;
    if (reason) element('reason').textContent = reason;
    element('cancel').textContent = text(parts.includes('reason') ? 'Close' : 'Cancel');
  }

  function setPercent(percent) {
    const shown = Math.max(0, Math.min(100, Math.round(Number(percent) || 0)));
    element('bar').firstElementChild.style.width = shown + '%';
    element('bar').setAttribute('aria-valuenow', shown);
    element('percent').textContent = shown + '%';
  }

  function waitingTime(seconds) {
    if (!(seconds > 0)) return text('Try again later.');
    const minutes = Math.ceil(seconds / 60);
    if (seconds < 60) return text('Try again in %1 s.').replace('%1', Math.ceil(seconds));
    return minutes < 120 ? text('Try again in %1 min.').replace('%1', minutes)
      : text('Try again in %1 h.').replace('%1', Math.ceil(minutes / 60));
  }

  // Where another try is of no use.
  const reasons = {
    'no record': ['The download failed', 'This template is no longer offered.'],
    'daily times exceeded': ['Download limit reached', 'You have used all downloads for today.'],
    'monthly times exceeded': ['Download limit reached', 'You have used all downloads for this month.']
  };

  window.JsFunction = {
    ShowViewInit: function () { setPercent(0); show(text('Looking for the template…'), ['ring']); },
    ShowDownloadPage: function () { setPercent(0); show(text(work || 'Downloading…'), ['bar', 'percent']); },
    ShowCirclePage: function (message) { show(message || text('Applying…'), ['ring']); },
    ShowFailedPage: function () {
      if (work) return show(text("The theme wasn't applied"), ['reason'], text('Your slides are as they were.'));
      show(text('The download failed'), ['reason', 'again'], text('Check the network and try again.'));
    },
    ShowFailedPageWithMessage: function (answer) {
      if (answer.result === 'ok' && !answer.downState) return;
      const known = reasons[answer.msg];
      if (known) return show(text(known[0]), ['reason'], text(known[1]));
      const isTooSoon = answer.msg === 'belimited' || answer.waitTime > 0;
      show(text(isTooSoon ? 'Too many downloads' : 'The download failed'), ['reason', 'again'],
        waitingTime(answer.waitTime));
    },
    SetDownloadPercent: setPercent
  };

  element('cancel').onclick = function () { host.call('cancelDownloadTemplate'); };
  if (element('again')) element('again').onclick = function () {
    JsFunction.ShowViewInit();
    host.call('retryDownloadTemplate');
  };
  if (window.host) host.on('switchFontProcess', function () { show(text('Downloading fonts…'), ['bar', 'percent']); });
  if (!work) return JsFunction.ShowViewInit();

  document.addEventListener('keydown', function (event) {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    element('cancel').click();
  });
  JsFunction.ShowDownloadPage();
})();
