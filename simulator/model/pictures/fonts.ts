/*
 * Manages the fonts for OSD texts: the built-in one that a device starts with, uploads and
 * deletions. Font files go to the machine's file store, and the device's list holds their ids,
 * names and paths. Uploading and deleting both finish with a report of the OSD layers.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { OsdFont } from '../../../web/veskos/foundation/types/osd';
import type { Form } from '../command';
import { BUILT_IN_FONT_ID } from '../layers/osdComponents';
import type { Files } from '../machine';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

export function seedFonts(files: Files): OsdFont[] {
  const name = 'DejaVu Sans';
  return [{ id: BUILT_IN_FONT_ID, name, path: `/${files.keepUnmade(name, 'ttf', readBuiltInFont)}` }];
}

/**
 * Node's module lookup finds the font wherever the package is installed. An ES module has no
 * require of its own, hence createRequire.
 */
const readBuiltInFont = () =>
  readFileSync(createRequire(import.meta.url).resolve('dejavu-fonts-ttf/ttf/DejaVuSans.ttf'));

/** By the first four bytes of a file. */
const EXTENSIONS = new Map([
  ['\0\x01\0\0', 'ttf'],
  ['true', 'ttf'],
  ['OTTO', 'otf'],
  ['ttcf', 'ttc'],
]);

export function uploadFont(step: Step, device: DeviceState, form: Form): void {
  const file = form.files.find(({ field }) => field === 'file');
  if (!file?.bytes) refuse('the file is too large');
  // The bytes become one character each, to match the keys of the map. The content decides the
  // extension, not the file name, and a file of fewer than four bytes matches no key.
  const extension = EXTENSIONS.get(String.fromCharCode(...file.bytes.subarray(0, 4))) ?? refuse('no font');
  const takenNames = device.osdFontList.map(({ name }) => name);
  // Takes off the last suffix alone, so "Sign.v2.ttf" becomes "Sign.v2".
  const name = requireFreeName(file.name.replace(/\.[^.]*$/, ''), takenNames);
  // The counter rises after the checks, so a refused upload uses up no id. Deleting does not lower
  // it: once font 3 is gone, the next upload still gets 4.
  device.lastFontId += 1;
  device.osdFontList.push({ id: device.lastFontId, name, path: `/${step.machine.files.keep(file.bytes, extension)}` });
  reportOsd(step, device);
}

/** Deletes all these fonts or none, because the reply cannot tell which have stayed. */
export function deleteFonts(step: Step, device: DeviceState, ids: number[]): void {
  // Hidden layers count too, as the list is not filtered by whether a layer is enabled.
  const components = device.layerList.flatMap(({ osd }) => osd?.osdInfo.text?.components ?? []);
  // This loop just checks, and the list changes after it, so a bad id at the end cannot leave
  // earlier fonts deleted.
  for (const id of ids) {
    if (!device.osdFontList.some((font) => font.id === id)) refuse(`no font ${id}`);
    if (id === BUILT_IN_FONT_ID) refuse('the built-in font stays');
    if (components.some(({ fontId }) => fontId === id)) refuse(`font ${id} is in use`);
  }
  device.osdFontList = device.osdFontList.filter(({ id }) => !ids.includes(id));
  reportOsd(step, device);
}

/** Reports the OSD layers, even when there are none: this makes the console read the font list again. */
function reportOsd({ report }: Step, device: DeviceState): void {
  // Layers without OSD settings yield an empty array and vanish from the report.
  const entries = device.layerList.flatMap(({ layerId, osd }) => (osd ? [{ layerId, osd }] : []));
  report(device, DeviceReportTag.layerOsdTag, entries);
}
