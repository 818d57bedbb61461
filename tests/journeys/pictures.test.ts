import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { galleryVerbs } from '../support/show/galleryVerbs';
import { A } from '../support/showBench';

test('scratch', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { page, service, click, until, untilGone, text } = operator;
  const { openTab, dropFiles } = galleryVerbs(operator);
  let n = 0;
  const shot = async (name: string) => {
    await new Promise((r) => setTimeout(r, 400));
    await page.screenshot({ path: `/tmp/gal/${++n}-${name}.png` as `${string}.png` });
  };
  await openTab('Gallery');
  await shot('gallery');
  await openTab('BKG');
  await shot('bkg');
  await dropFiles(A, [
    { name: 'Wide.png', width: 5000, height: 2500, colours: ['#ff0000', '#0000ff'] },
    { name: 'Small.png', width: 1920, height: 1080, colours: ['#00ff00', '#ffff00'] },
  ]);
  await until('.crop-pictures');
  await shot('crop');
  await click('.crop-editor [role=tab][title=Scale]');
  await shot('scale');
  await click('.crop-editor [role=tab][title=Crop]');
  await click('.action-dialog .ant-btn-primary');
  await untilGone('.crop-pictures');
  await shot('importing');
  await expect.poll(() => service.state.devices[A]?.pictureList.map(({ general }) => general)).toHaveLength(6);
  await shot('imported');
  console.log(JSON.stringify(service.state.devices[A]?.pictureList.map(({ general }) => general)));
  await click(`[data-device=${A}] [aria-label="Select images"]`);
  await click(`[data-device=${A}] [data-name=Dusk] .grip`);
  await shot('select');
  await click(`[data-device=${A}] [aria-label="Delete"]`);
  await shot('delete');
  await click('.action-dialog .ant-btn:not(.ant-btn-primary)');
  await click('::-p-text(Done)');
  await click(`[data-device=${A}] [aria-label="Capture"]`);
  await shot('capture');
  await click('.action-dialog .ant-btn-primary');
  await shot('capturing');
  await expect.poll(() => service.state.devices[A]?.pictureList.map(({ general }) => general)).toHaveLength(7);
  await click(
    '[data-guid="SIM30006A-2"] .screen-row > button, .screen-chooser .screen-row[data-guid="SIM30006A-2"] > button',
  );
  await click('[aria-label="Left wing: Capture"]');
  await shot('capturePgm');
  await page.keyboard.press('Escape');
  await openTab('LOGO');
  await shot('logo');
  await dropFiles(A, [{ name: 'Tiny.png', width: 100, height: 100, colours: ['#ff0000', '#0000ff'] }]);
  await shot('refused');
  await openTab('OSD');
  service.cause(A, 'galleryLoading', { isLoading: 1 });
  await shot('osd');
  await dropFiles(A, [{ name: 'Tiny.png', width: 100, height: 100, colours: ['#ff0000', '#0000ff'] }]);
  await shot('loading');
}, 180000);
