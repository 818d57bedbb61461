import type { Page } from 'puppeteer-core';
import type { ShowDump } from '../../../web/veskos/entry/dumpShow';
import { type Facts, note, sayLayer, sayOutput, sayPreset, sayRectangle, sayScene, sayShare, saySource } from './facts';

/** Describes what the page's stores hold, and what its canvas and its document show of that. */
export async function describePage(page: Page): Promise<{ projectId: string; held: Facts; shown: Facts }> {
  const dump: ShowDump = JSON.parse(await page.evaluate(() => JSON.stringify(globalThis.dumpShow())));
  const held: Facts = {};
  for (const { guid, deviceList, mosaic } of dump.screens.filter(({ isSuperScreen }) => !isSuperScreen)) {
    for (const { sn, screenInfo } of deviceList) note(held, `screen ${guid} on ${sn}`, sayShare(screenInfo));
    for (const output of mosaic.outputs)
      note(held, `output ${output.sn}/${output.interfaceId} of ${guid}`, sayOutput(output));
  }
  for (const layer of dump.layers) note(held, `layer ${layer.sn}/${layer.layerId}`, sayLayer(layer));
  for (const share of dump.presets.flatMap(({ sceneInfoList }) => sceneInfoList))
    note(held, `preset ${share.serial} on ${share.sn}`, sayPreset(share, share.detail));

  const shown: Facts = {};
  for (const { window, layers, incoming } of dump.canvas) {
    // The order of layers counts within a device only.
    const drawn = layers
      .toSorted((a, b) => a.sn.localeCompare(b.sn))
      .map((layer) => `${layer.sn}/${layer.layerId} ${sayRectangle(layer.window)}`);
    const look = [...drawn, ...(incoming ? ['and a look that fades in'] : [])].join('; ');
    note(shown, `canvas ${sayScene(window.sceneType)} of ${window.guid}`, look);
    for (const { sn, layerId, content } of layers)
      if (content.kind === 'source') note(shown, `picture in layer ${sn}/${layerId}`, saySource(content.source));
  }
  const superGuids = dump.screens.filter(({ isSuperScreen }) => isSuperScreen).map(({ guid }) => guid);
  for (const [key, fact] of await page.evaluate(readDocument, superGuids)) note(shown, key, fact);
  return { projectId: dump.projectId, held, shown };
}

/** Reads what the page's lists show. This runs in the page. */
function readDocument(superGuids: string[]): [key: string, fact: string][] {
  const parts: [selector: string, toKey: (data: DOMStringMap) => string, marks?: string][] = [
    ['.screen-chooser .screen-row', ({ guid }) => `row of screen ${guid}`, 'mark'],
    ['.listed-screen', ({ screen }) => `listed screen ${screen}`, 'mark'],
    ['.view-window', ({ guid, scene }) => `frame around ${scene} of ${guid}`, '.marks mark'],
    ['.preset-item', ({ serial }) => `card of preset ${serial}`, '.marks mark'],
  ];
  return parts.flatMap(([selector, toKey, marks]) =>
    [...document.querySelectorAll<HTMLElement>(selector)]
      .filter(({ dataset }) => !superGuids.includes(dataset.guid ?? dataset.screen ?? ''))
      .map((element): [string, string] => {
        const name = `"${element.querySelector('.name')?.textContent}"`;
        if (!marks) return [toKey(element.dataset), name];
        const texts = [...element.querySelectorAll(marks)].map(({ textContent }) => textContent);
        return [
          toKey(element.dataset),
          `${name} [${['FRZ', 'FTB', 'PVW', 'PGM'].filter((mark) => texts.includes(mark))}]`,
        ];
      }),
  );
}
