import { isEqual } from '../../../common/isEqual';
import type { CustomConfig } from '../../foundation/types/deskConfig';

/** The open configuration as the service had it when this page read it last. @owner page */
let known: CustomConfig | undefined;

/** What a save replaces. The rest, such as which configuration is in use, changes without one. */
const pickContent = ({ configName, areaList, keyFuncList, customFuncs, customBinds, musicMIDIInfos }: CustomConfig) => [
  configName,
  areaList,
  keyFuncList,
  customFuncs,
  customBinds,
  musicMIDIInfos,
];

export const noteStored = (stored: CustomConfig | undefined): void => {
  known = stored;
};

/** Whether this page has read the configuration since it was last saved here. */
export const isStoredKnown = (configID: number): boolean => known?.configID === configID;

/** Whether another console has saved the open configuration since this page has read it. */
export const isSavedElsewhere = (stored: CustomConfig): boolean =>
  known?.configID === stored.configID && !isEqual(pickContent(known), pickContent(stored));
