import { openReply } from '../../../api/changes/openReply';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type AnyReply, isSuccess } from '../../../api/client/serviceReply';
import { postPresetApply } from '../../../api/endpoints/presets';
import { buildApplySceneItem } from '../../../device/presets/presetRequests';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { LayerSourceType } from '../../../foundation/enums/source';
import { colon } from '../../../foundation/messages/colon';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { getPresetListCache } from '../../../scenes/list/presets';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { isSetUp, listAgeingPresets, showSource } from './setUpPresets';
import { countDrops, describeDrops, followSourceDrops, listLiveInputs, nameConnector } from './sourceDrops';

/** What the device shows in the round that is under way. */
export interface AgeingRound {
  round: number;
  shown: string;
}

/** How long a source or a preset stays on air. */
const SHOWN_MS = 5000;

/** How long a load waits for a device that is still busy with the preset before. */
const BUSY_LIMIT_MS = 10_000;
const ASK_AGAIN_MS = 200;

/** How a run has gone: what could not be shown, by its text, and how often. */
type Faults = Map<string, number>;

/**
 * Shows each live input, then each of the three presets, and so again for as many rounds. The run fails when a source
 * has dropped or something could not be shown. It goes on after that, as there may be more to find.
 */
export async function runAgeingRounds(run: TestRun<AgeingRound>, rounds = Number.POSITIVE_INFINITY): Promise<void> {
  const { sn, log, fail, settle } = run;
  if (!isSetUp(getPresetListCache(sn))) fail(formatProductionText({ id: 'production-aging-not-set-up' }));
  followSourceDrops(run);
  const faults: Faults = new Map();
  const describeFaults = () =>
    [describeDrops(), ...[...faults].map(([text, count]) => `${text} (${count})`)].filter(Boolean).join(', ');
  for (let round = 1; round <= rounds; round++) {
    const dropsBefore = countDrops();
    await playRound(run, round, (text) => {
      faults.set(text, (faults.get(text) ?? 0) + 1);
      settle(false, describeFaults());
    });
    if (countDrops() === dropsBefore) log('production-log4');
    log('production-log23');
    const reason = describeFaults();
    if (rounds === Number.POSITIVE_INFINITY) settle(!reason, reason || undefined);
  }
  const reason = describeFaults();
  if (reason) fail(reason);
}

async function playRound(run: TestRun<AgeingRound>, round: number, onFault: (text: string) => void): Promise<void> {
  const { sn, log, note, show, wait, need, fail } = run;
  log('production-log17');
  const inputs = listLiveInputs(sn);
  if (inputs.length === 0) fail(formatProductionText({ id: 'production-log19' }));

  async function play(shown: string, request: () => Promise<AnyReply>, refusal: string): Promise<void> {
    const endMs = performance.now() + BUSY_LIMIT_MS;
    let reply = openReply(await request());
    while (reply.code === ReplyCode.busy && performance.now() < endMs) {
      await wait(ASK_AGAIN_MS);
      reply = openReply(await request());
    }
    if (isSuccess(reply)) {
      await need(reply);
      show({ round, shown });
    } else {
      note(`${refusal} ${shown}${colon()}${describeRefusal(reply)}`);
      onFault(`${refusal} ${shown}`);
    }
    await wait(SHOWN_MS);
  }

  for (const input of inputs) {
    const name = nameConnector(input);
    note(`${formatProductionText({ id: 'production-log20' })} ${name}`);
    const source = { sourceId: input.interfaceId, sourceType: LayerSourceType.input };
    await play(name, () => showSource(sn, RegionFlag.PGM, source), formatProductionText({ id: 'production-log21' }));
  }
  for (const [at, preset] of listAgeingPresets(getPresetListCache(sn)).entries()) {
    const num = at + 1;
    log('production-log22', { num });
    const settings = { ...useEditorStore.getState(), loadToState: RegionFlag.PGM };
    const item = buildApplySceneItem({ ...preset, sn }, readDeviceBaseInfo(sn), settings);
    await play(preset.name, () => postPresetApply([item]), formatProductionText({ id: 'production-log41' }, { num }));
  }
}
