const BRANDS = ['Tintaro', 'Brixholm'];

const CHINESE = {
  simplified: ['设备服务没有响应', '请检查它是否已安装并正在运行。服务响应后，控制软件会立即打开。', '退出'],
  traditional: ['設備服務沒有回應', '請確認服務已安裝並正在執行。服務回應後，控制軟體會立即開啟。', '結束'],
};

const query = new URLSearchParams(location.search);
const find = (id) => document.getElementById(id);
const [brand, version] = [query.get('brand'), query.get('version')];

const video = document.querySelector('video');
video.defaultPlaybackRate = 0.7;
video.playbackRate = 0.7;

find('loading').hidden = !brand && !version;
find('version').textContent = version;
if (BRANDS.includes(brand)) {
  const brandNotice = `Copyright © ${new Date().getFullYear()} ${brand}\nAll rights reserved.`;
  find('notice').textContent = query.get('isNetual') === '1' ? query.get('copyright') : brandNotice;
}

find('silent').hidden = query.get('serviceSilent') !== '1';
find('quit').addEventListener('click', () => window.close());
if (navigator.language.startsWith('zh')) {
  const [title, text, quit] = /Hant|TW|HK|MO/.test(navigator.language) ? CHINESE.traditional : CHINESE.simplified;
  find('silent-title').textContent = title;
  find('silent-text').textContent = text;
  find('quit').textContent = quit;
}
