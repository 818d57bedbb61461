import { pause } from '../../../common/pause';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { postPresetApply } from '../../api/endpoints/presets';
import { isDeviceStatusBusy } from '../../api/stores/tasks/busyStates';
import { deviceManager } from '../../device/core/DeviceManager';
import type { SceneInfo } from '../../device/presets/presetList';
import { buildApplySceneItem, loadsToPreview } from '../../device/presets/presetRequests';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { LONGEST_WAIT_MS } from '../../layers/actions/editsUnderWay';
import type { openNote } from '../switching/actionNotes';
import { planTravels, type TravelPlan, tellLackingTravels } from '../switching/layerTravels';
import { sendUntilFree } from '../switching/sendUntilFree';
import { findDeviceCulprit } from '../switching/switchObstacles';
import { findScreens } from '../switching/switchTargets';
import { durationOf } from '../switching/takePictures';
import { describeWait, type Explain, noteWait } from '../switching/tellOperator';
import type { LayerTravel } from '../switching/transitions';
import { applyRestoreAssessment, drawAhead, type LookAhead, lookAhead } from './drawAhead';
import { fadeIn } from './fadeIn';
import type { PresetLoad } from './PresetLoad';
import { settleLoad } from './settleLoad';

/** For so long the page shows a look that no device has confirmed. The answer may take much longer. */
const DRAWN_AHEAD_MS = 3000;

/** Draws the load, sends it, and follows it until the page shows what the devices have. True when all have loaded. */
export async function carryOutLoad(
  load: PresetLoad,
  shares: readonly SceneInfo[],
  notes: ReturnType<typeof openNote>,
  explain: Explain,
): Promise<boolean> {
  const { region } = load.wanted;
  const settings = { ...load.settings, loadToState: region };
  const body = shares.map((share) => buildApplySceneItem(share, readDeviceBaseInfo(share.sn), settings));
  const fadesMs = body.map(({ data }) => (region === RegionFlag.PGM ? durationOfLoad(data) : 0));
  load.begin(
    shares.map(({ sn }) => sn),
    Math.min(...fadesMs),
  );
  // One request for all devices, so that the service can refuse it before any of them has switched. It leaves before the
  // page draws the load, which takes much longer.
  const abort = new AbortController();
  const answer = sendUntilFree(load, () => postPresetApply(body, { seq: load.seq, signal: abort.signal }), {
    isMeant: () =>
      !load.isAborted &&
      performance.now() - load.pressedAtMs < LONGEST_WAIT_MS &&
      load.list(({ hasBegun }) => hasBegun).length === 0,
  });
  load.trace('collector-ready');
  logger.info(`场景加载请求参数：${JSON.stringify(body)}`);
  const listSilent = () => load.list(({ hasBegun }) => !hasBegun);
  const fadeMs = Math.max(...fadesMs);
  const fades = body.filter(({ sn, data }) => loadsToPreview(readDeviceBaseInfo(sn)) && durationOfLoad(data) > 0);
  if (fadeMs > 0) load.awaitTakes(fades.map(({ sn }) => sn));
  const looks = shares.map((share) => lookAhead(share, region));
  const runsKeyFrames = ({ sn }: LookAhead) =>
    body.find((item) => item.sn === sn)?.data.auxiliary?.keyFrame?.enable === OnOff.on;
  const planned = Promise.all(region === RegionFlag.PGM ? looks.filter(runsKeyFrames).map(planLoad) : []);
  const judged = applyRestoreAssessment(looks);
  let travels: readonly LayerTravel[] = [];
  // The request waits for no plug-in, only the picture does.
  const fitting = planned.then((plans) => {
    travels = plans.flatMap((plan) => plan.travels);
    return judged;
  });
  if (fadeMs > 0) fadeIn(load, fadeMs, () => travels);
  const takeBack = drawAhead(load.seq, fitting, () =>
    load.list(({ hasLayers, end }) => !hasLayers && !end && !load.isAborted),
  );
  const endWaiting = noteWait(
    notes,
    () => (load.isWaiting && findDeviceCulprit(findScreens(load.guids), true)) || describeWait(listSilent()),
  );

  const silence = setTimeout(() => takeBack(listSilent()), DRAWN_AHEAD_MS);
  const reply = await load.untilCollected(answer);
  clearTimeout(silence);
  endWaiting();
  if (reply) logger.info(`场景加载响应结果：${JSON.stringify(reply)}`);
  else abort.abort();
  load.trace('local-http-finish');

  const failure: Failure | undefined = reply && !isSuccess(reply) ? reply : undefined;
  if (failure) takeBack(listSilent());
  // A request without an answer may have been carried out all the same.
  if (failure && failure.code !== ReplyCode.failure) load.endOn(listSilent(), 'refused');

  const isAccepted = !failure && !load.isAborted;
  if (isAccepted) void planned.then(tellLackingTravels);

  await collectDevices(load, isAccepted ? fadeMs : 0);
  return settleLoad(load, { shares, failure, takeBack, explain });
}

/**
 * How long a load takes to fade in. A preset may have an effect of its own, so the one that is set for takes does not
 * tell.
 */
const durationOfLoad = ({ auxiliary }: ReturnType<typeof buildApplySceneItem>['data']) =>
  auxiliary?.effect?.enable && auxiliary.switchEffect ? durationOf(auxiliary.switchEffect) : 0;

/** Plans which layers travel when those of the preset take the place of those on air. */
const planLoad = ({ sn, before, after }: LookAhead): Promise<TravelPlan> =>
  planTravels({
    sn,
    mode: 'preset',
    pvwLayers: after.flatMap(({ layers }) => layers),
    pgmLayers: before.flatMap(({ layers }) => layers),
  });

/**
 * Waits until all devices are through. Those whose reports stay away are asked, again and again while they say that
 * they are at work. With the new layers a device is through, and works for another screen.
 */
async function collectDevices(load: PresetLoad, effectMs: number): Promise<void> {
  async function ask(sn: string): Promise<void> {
    if (!(await deviceManager.reloadSections(sn, [Key.baseInfo]))) load.endOn([sn], 'unreachable');
    else if (load.devices.get(sn)?.hasLayers || !isDeviceStatusBusy(readDeviceBaseInfo(sn))) load.endOn([sn], 'idle');
  }
  for (let waitMs = effectMs + REPORT_GRACE_MS; !load.isCollected; waitMs = REPORT_GRACE_MS) {
    await load.untilCollected(pause(waitMs));
    if (!load.isCollected) await load.untilCollected(Promise.all(load.list(({ end }) => !end).map(ask)));
  }
  load.trace('collector-complete');
}
