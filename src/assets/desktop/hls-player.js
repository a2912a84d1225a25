/* Plays the HLS stream that the address names: `hls-player.html?url=...`. A lost stream is tried again. */
const RETRY_MS = 10000;

const video = document.querySelector('video');
const notice = document.querySelector('p');
const stream = new URLSearchParams(location.search).get('url');

function lost(again) {
  notice.hidden = false;
  setTimeout(again, RETRY_MS);
}

function playNatively() {
  video.onerror = () => lost(() => video.load());
  video.src = stream;
}

/** Only browsers that can't play such streams themselves load the library for it. */
function playWithLibrary() {
  const script = document.createElement('script');
  script.src = 'hls.light.min.js';
  script.onload = startLibrary;
  script.onerror = () => (notice.hidden = false);
  document.head.append(script);
}

function startLibrary() {
  if (!Hls.isSupported()) {
    notice.hidden = false;
    return;
  }
  const hls = new Hls();
  hls.on(Hls.Events.ERROR, (_event, { fatal }) => {
    if (!fatal) return;
    hls.destroy();
    lost(startLibrary);
  });
  hls.loadSource(stream);
  hls.attachMedia(video);
}

if (stream) {
  video.hidden = false;
  video.onplaying = () => (notice.hidden = true);
  if (video.canPlayType('application/vnd.apple.mpegurl')) playNatively();
  else playWithLibrary();
}
