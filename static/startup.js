// The boot animation of the hardware console, shown until the device service answers.
const query = new URLSearchParams(location.search);
const runtime = window.desktopBridge?.config.runtime ?? query.get('configAppRuntime');
const video = document.querySelector('video');
const canvas = document.querySelector('canvas');

function chooseAnimation() {
  if (query.get('app') !== 'dorazi') return runtime;
  return runtime === 'skelda' || runtime === 'skeldapro' ? 'skelda' : 'orlan';
}

function draw() {
  if (video.paused || video.ended) return;
  canvas.getContext('2d', { alpha: false, desynchronized: true }).drawImage(video, 0, 0);
  requestAnimationFrame(draw);
}

document.getElementById('spinner').hidden = runtime !== 'pc';
video.addEventListener('loadedmetadata', () => {
  canvas.width = video.videoWidth;
  canvas.height = video.videoHeight;
  console.log(`[Video-Canvas] ${canvas.width} x ${canvas.height}`);
});
video.addEventListener('play', draw);
video.addEventListener('error', (event) => console.error('[Video-Canvas] 视频加载错误:', event));
video.src = `./${encodeURIComponent(chooseAnimation())}_animation.mp4`;
