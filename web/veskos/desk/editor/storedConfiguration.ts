import { hasPart, isEqual } from '../../../common/isEqual';
import type { CustomConfig } from '../../foundation/types/deskConfig';

/** The open configuration as the service had it when this page read it last. @owner page */
let known: CustomConfig | undefined;

/** The saves since then that got no answer. The service may have made any of them, or may still do so. @owner page */
let doubted: CustomConfig[] = [];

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
  doubted = [];
};

export const noteDoubted = (sent: CustomConfig): void => {
  doubted = [...doubted, sent];
};

/** Whether this page has read the configuration since it was last saved here. */
export const isStoredKnown = (configID: number): boolean => known?.configID === configID && doubted.length === 0;

/** Whether another console has saved the open configuration since this page has read it. */
export const isSavedElsewhere = (stored: CustomConfig): boolean =>
  known?.configID === stored.configID &&
  !isEqual(pickContent(known), pickContent(stored)) &&
  !doubted.some((sent) => hasPart(stored, sent));
