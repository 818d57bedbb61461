/*
 * Works out which screens a layer on one device can take as its source, and makes an input record
 * for each. A screen has to be enabled, have outputs, span the device and be no super screen; then
 * the device's description must offer its type for the type of the active screen. Multiviewers
 * pass a further check on the device and are split off, so that the two groups can be joined in a
 * fixed order.
 */
import { readScreenSourceTypes, screenPgmSourceCode } from '../../device/capabilities/screenFeatures';
import type { Description } from '../../device/utils/xml/readers';
import { ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DeskScreen } from '../../worker/modelTypes';
import { toProgrammeSourceRecord } from './inputRecords';
import { getScreenIdOn } from './managedScreens';

interface SourceDevice {
  sn: string;
  modelId: ModelId | undefined;
  description: Description;
  isMvrInterfaceChosen: boolean;
}

/** The screens whose programme a layer of the active screen can show on this device, the multiviewers last. */
export function toProgrammeSources(
  screens: readonly DeskScreen[],
  activeType: ScreenType,
  device: SourceDevice,
): PanelInputRecord[] {
  const { sn, description } = device;
  const offeredCodes = readScreenSourceTypes(description, activeType);
  const offered = screens
    .filter(
      ({ enable, hasOutputs, isSuperScreen, snList }) => enable && hasOutputs && !isSuperScreen && snList.includes(sn),
    )
    .filter(({ type }) => offeredCodes.includes(screenPgmSourceCode(LayerSourceType.PGM, type)));
  const toSource = (screen: DeskScreen, name: string) => toProgrammeSourceRecord(sn, getScreenIdOn(screen, sn), name);
  const multiviewers = offersMultiviewers(device) ? offered.filter(({ type }) => type === ScreenType.MVR) : [];
  // Ordinary screens are named with a suffix, such as Main-PGM, while multiviewers keep their bare
  // name.
  return [
    ...offered.filter(({ type }) => type !== ScreenType.MVR).map((screen) => toSource(screen, `${screen.name}-PGM`)),
    ...multiviewers.map((screen) => toSource(screen, screen.name)),
  ];
}

/** Whether a device can show multiviewers in a layer. The two matrix models need a connector for it. */
function offersMultiviewers({ modelId, description, isMvrInterfaceChosen }: SourceDevice): boolean {
  if (modelId !== ModelId.Tavik && modelId !== ModelId.Morv) return true;
  // A description that lacks the feature counts as no support, since the chain then gives
  // undefined.
  return isMvrInterfaceChosen && Boolean(description?.feature()?.child('Features.MVRSource')?.supports());
}
