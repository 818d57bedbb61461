import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { untilShown } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import type { SceneInfo } from '../../device/presets/presetList';
import { readAgain } from '../../device/reports/readReport';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { findShare } from '../list/presets';
import { noteLoaded } from '../switching/leftBehind';
import { CHANGED_BY_A_SWITCH } from '../switching/SwitchRun';
import { findDeviceCulprit } from '../switching/switchObstacles';
import { findScreens } from '../switching/switchTargets';
import { type Explain, namesOf, tellDoubt, tellObstacle } from '../switching/tellOperator';
import { describeLackingDevices } from './loadObstacles';
import type { PresetLoad } from './PresetLoad';

interface LoadDetails {
  /** The preset's shares as they were before the load. */
  shares: readonly SceneInfo[];
  failure: Failure | undefined;
  takeBack(snList: readonly string[]): void;
  explain: Explain;
}

/**
 * What has come of a load on one device. "doubtful" was read, but showed this preset before as well, has another one in
 * its place, or has begun to load it and shows another one. "unknown" could not be read.
 */
type Verdict = 'loaded' | 'failed' | 'doubtful' | 'unknown';

const REFUSAL_TEXTS: Readonly<Partial<Record<number, MessageId>>> = {
  [ReplyCode.busy]: 'preset-load-device-busy-tips',
  [ReplyCode.galleryLoading]: 'preset-load-fail-gallery-init',
  [ReplyCode.LIVE_BKG_RESOURCE]: 'preset-load-exceed',
};

/**
 * Reads what the devices have not reported, and tells the operator of all that did not load. True when all did, and the
 * preset has something for every device of its screens.
 */
export async function settleLoad(load: PresetLoad, details: LoadDetails): Promise<boolean> {
  const { shares, explain } = details;
  const verdicts = await Promise.all(shares.map((share) => judge(load, share, details)));
  if (load.isOver) return false;
  const listWith = (wanted: Verdict) => shares.flatMap(({ sn }, at) => (verdicts[at] === wanted ? sn : []));
  const [failed, doubtful, unknown] = [listWith('failed'), listWith('doubtful'), listWith('unknown')];

  const failure = describeFailed(failed, details, load.guids);
  // One message tells all, since a second one would push the first off the page.
  const explainAll: Explain = (doubt) => explain([failure, doubt].filter(Boolean).join(' '));
  if (unknown.length > 0) tellDoubt(unknown, false, explainAll);
  else if (doubtful.length > 0) tellDoubt(doubtful, true, explainAll);
  else if (failure) toast.error(explain(failure));
  const loaded = listWith('loaded');
  // What adds its layers to the old look leaves the difference.
  if (loaded.length > 0 && !load.wanted.isRelative) noteLoaded(load.guids, load.wanted.region, loaded);
  // What there is of a preset that lacks a device is on air or in the preview, and can be switched.
  tellObstacle(describeLackingDevices(shares), explain);
  return loaded.length === shares.length;
}

async function judge(load: PresetLoad, share: SceneInfo, { takeBack }: LoadDetails): Promise<Verdict> {
  const { sn, serial } = share;
  const isMarked = () => Boolean((findShare(sn, serial)?.currentRegion ?? 0) & load.wanted.region);
  const progress = load.devices.get(sn);
  if (progress?.end === 'idle' && progress.hasLayers && !deviceManager.isReadingDue(sn, Key.layerList)) {
    // The marks of the presets on the devices are reported last, and nothing has to wait for them.
    void untilShown(Key.presetList, isMarked).then(() => isMarked() || readAgain(sn, Key.presetList));
    return 'loaded';
  }

  const reading = deviceManager.reloadSections(sn, CHANGED_BY_A_SWITCH);
  if (progress?.end === 'refused') return 'failed';
  if (progress?.end !== 'idle' || !(await load.untilAborted(reading))) {
    if (!progress?.hasBegun) takeBack([sn]);
    return 'unknown';
  }
  // What it has loaded may have been switched since, or replaced.
  if (progress.hasLayers) return 'loaded';
  // What somebody has saved over the preset since then is marked, too, and tells nothing of the load.
  if (findShare(sn, serial)?.guid !== share.guid) return 'doubtful';
  // A device that has begun may have shown the preset until somebody else loaded another one.
  if (!isMarked()) return progress.hasBegun ? 'doubtful' : 'failed';
  return progress.hasBegun || !(share.currentRegion & load.wanted.region) ? 'loaded' : 'doubtful';
}

function describeFailed(
  snList: readonly string[],
  { shares, failure }: LoadDetails,
  guids: readonly string[],
): string | undefined {
  if (snList.length === 0) return undefined;
  if (snList.length < shares.length) return `${namesOf(snList)}${colon()}${formatMessage({ id: 'preset-load-fail' })}`;
  const busyDevice = failure?.code === ReplyCode.busy ? findDeviceCulprit(findScreens(guids), true) : undefined;
  const id = failure && !busyDevice && REFUSAL_TEXTS[failure.code];
  if (id) return formatMessage({ id });
  const reason = busyDevice ?? (failure && describeRefusal(failure));
  return [formatMessage({ id: 'preset-load-fail-all' }), reason].filter(Boolean).join(' ');
}
