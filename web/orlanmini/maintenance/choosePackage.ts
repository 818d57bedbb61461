import { DIALOG_CANCELLED } from '../../veskos/foundation/enums/replyCodes';
import { logger } from '../../veskos/foundation/logging/logger';
import { compareVersion, VersionOrder } from '../../veskos/foundation/utils/compareVersion';
import { formatMessage } from '../messages/lookup';
import type { SmallDesk } from '../stores/miniPageStore';
import { UpgradePackageReader } from './upgradePackage';

export interface DeskPackage {
  path: string;
  version: string;
  /** Whether the small desk runs a newer version. It would then lose its settings. */
  isOlder: boolean;
}

/**
 * Lets the operator choose a firmware package, and checks it whole before anything is sent. Gives the reason when it
 * cannot be used, and nothing when none was chosen.
 */
export async function choosePackage(
  { modelId, version: now }: SmallDesk,
  onChosen: () => void,
): Promise<DeskPackage | string | undefined> {
  const { desktopBridge } = window;
  if (!desktopBridge) return formatMessage({ id: 'mini-package-no-dialog' });
  // The shell only tests the head of the package, and the reader all the rest.
  const answer = await desktopBridge.upgrade({ isRead: true }).catch((error) => {
    logger.error('the package could not be fetched', error);
    return undefined;
  });
  if (!answer) return formatMessage({ id: 'mini-package-unreadable' });
  if (answer.code === DIALOG_CANCELLED) return undefined;
  if (answer.code !== 0) return formatMessage({ id: 'mini-package-damaged' });
  onChosen();
  const { packPath: path, packInfo, file } = answer.data;
  const isIntact = await UpgradePackageReader(new Uint8Array(file ?? [])).then(
    ({ bln }) => bln,
    () => false,
  );
  const version = String(packInfo.version ?? '');
  if (!isIntact || !version) return formatMessage({ id: 'mini-package-damaged' });
  if (Number(packInfo.modelId) !== modelId) return formatMessage({ id: 'mini-package-foreign' });
  return { path, version, isOlder: compareVersion(version, now) === VersionOrder.less };
}
