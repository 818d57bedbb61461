// The show that every played show begins with: the two switchers of the first project, and on them whatever a step
// needs to be found at once.
import { KeptFiles } from '../../../simulator/KeptFiles';
import { createSeed } from '../../../simulator/model/createSeed';
import { bindKey } from '../../../simulator/model/desk/keyPositions';
import { settleTopology } from '../../../simulator/model/led/settleTopology';
import { DynamicRangeMode } from '../../../web/veskos/foundation/enums/colour';
import { SourceBackupSwitchMode } from '../../../web/veskos/foundation/enums/interface';
import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { A, B, MAIN } from '../showBench';

const { input } = LayerSourceType;
const { HDR10 } = DynamicRangeMode;

/** The small desk, which works the first switcher for this computer. */
export const SMALL_DESK = 'SIM29711A';
export const COMPUTER = 'here';

export const files = new KeptFiles();
const all = createSeed('127.0.0', files, {});
// Two canvases of a wall can change places.
const wall = all.devices.SIM25116A;
const [canvas] = wall?.canvasList ?? [];
if (wall && canvas) {
  const canvasPosition = { x: canvas.canvasPosition.x + canvas.canvasSize.canvasWidth, y: canvas.canvasPosition.y };
  const place = { canvasID: canvas.canvasID + 1, canvasIndex: 1, canvasPosition, topologyList: [] };
  wall.canvasList.push({ ...structuredClone(canvas), ...place });
  settleTopology(wall);
}
const pick = (sns: readonly string[]) =>
  Object.fromEntries(Object.entries(all.devices).filter(([sn]) => sns.includes(sn)));
/** The model never writes into a state, so one is enough for all shows. */
export const seed = { ...all, devices: pick([A, B, SMALL_DESK]) };

/** The same show with these devices beside the usual ones. */
export const seedWith = (sns: readonly string[]) => ({ ...seed, devices: { ...seed.devices, ...pick(sns) } });

for (const { layerList, screenList, interfaceList, sourceBackup, presetList } of Object.values(seed.devices)) {
  // Presets may hold more than layers, which then changes by itself.
  for (const preset of presetList) {
    const screens = screenList.map(({ screenId, imageQuality }) => {
      return { screenId, imageQuality: { ...imageQuality, saturation: 40 + preset.serial, hue: preset.serial } };
    });
    preset.settings = { screens, inputs: [] };
  }
  // HDR pictures have several values in one record, of which a change may write back an old one.
  for (const one of screenList)
    if (one.guid === MAIN) Object.assign(one.dynamicRange, { preset: HDR10, actual: HDR10 });
  Object.assign(interfaceList[0]?.colorDynamicRange ?? {}, { preset: HDR10, actual: HDR10 });
  for (const { border } of layerList) border.enable = OnOff.on;
  sourceBackup.enable = OnOff.on;
  sourceBackup.backup.push({
    id: 1,
    switchMode: SourceBackupSwitchMode.manual,
    primaryFirst: OnOff.off,
    primarySourceId: 1,
    primarySourceType: input,
    backupSourceId: 2,
    backupSourceType: input,
    usingSourceId: 1,
    usingSourceType: input,
  });
}
const small = seed.devices[SMALL_DESK];
Object.assign(small ?? {}, { miniBinding: { uuid: COMPUTER, switcherSn: A } });
// A small desk finds its presets only by where they lie in its habit.
for (const [at, { serial }] of (seed.devices[A]?.presetList ?? []).entries()) {
  const range = { habitId: small?.desk?.habits[0]?.id ?? 0, projectId: 'PRJ1', areaType: CommandCategory.preset };
  if (small?.desk) bindKey(small.desk, range, { id: serial, originId: A }, at + 1);
}
