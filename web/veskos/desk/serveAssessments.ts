import { isRecord } from '../../common/isRecord';
import { isSuccess } from '../api/client/serviceReply';
import type { Body } from '../api/contract/index';
import type { LayerAddParam } from '../device/placement/newLayerEntry';
import { parseResourceAssessReply, type ResourceVerdict } from '../device/resources/resourceVerdict';
import { ReplyCode } from '../foundation/enums/replyCodes';
import { ASSESS_RESULT_PRECEDENCE, LayerResourceState } from '../foundation/enums/source';
import { businessLogger } from '../foundation/logging/logger';
import type { AssessOptions } from '../layers/assess/assessDeviceLayers';
import { assessCopies, assessCreation, assessSources, assessWindows } from '../layers/assess/layerQuestions';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { type ResourceAssessMessage, WorkerMessageType } from '../worker/protocol';

/** How long the command worker waits for an answer. After that it has given up the question. */
const WORKER_WAIT_MS = 5000;

type Entries<Entry> = readonly Entry[] | Entry;

/** The questions of the command worker: the bodies of the requests that it is about to send. */
interface Questions {
  layerCreate: { layerAddParam: Entries<LayerAddParam> };
  layerCopy: { params: Body<'PUT layers/copy'> };
  layerWindow: { params: Body<'PUT layers/window'> };
  layerSource: { data: Entries<Body<'PUT layers/source'>[number]> };
}

type Device = { sn: string; timeoutMs: number };
type Question<Entry> = (entries: Entry[], device: Device, options: AssessOptions) => ReturnType<typeof assessWindows>;

const FINAL: AssessOptions = { isFinalInteractionAssess: true };

/** Asks each device about its own entries. Those of one command may belong to several. */
async function askEachDevice<Entry extends { sn?: string }>(
  entries: Entries<Entry>,
  ask: Question<Entry>,
): Promise<ResourceVerdict> {
  const all = [entries].flat() as Entry[];
  const verdicts = await Promise.all(
    [...new Set(all.map(({ sn = '' }) => sn))].map(async (sn) => {
      const own = all.filter((entry) => (entry.sn ?? '') === sn);
      const reply = await ask(own, { sn, timeoutMs: WORKER_WAIT_MS }, FINAL);
      if (!isSuccess(reply) && reply.code !== ReplyCode.sourceAgainstCutFill)
        throw new Error(`${sn}: ${reply.code} ${reply.message}`);
      return parseResourceAssessReply(reply);
    }),
  );
  const states: readonly number[] = verdicts.map(({ resourceStatus }) => resourceStatus);
  const gravest: number | undefined = ASSESS_RESULT_PRECEDENCE.find((state) => states.includes(state));
  return {
    resourceStatus: gravest ?? LayerResourceState.notOver,
    output: [...new Set(verdicts.flatMap(({ output }) => output))],
  };
}

const ANSWERS: { [Action in keyof Questions]: (payload: Questions[Action]) => Promise<ResourceVerdict> } = {
  layerCreate: ({ layerAddParam }) => askEachDevice(layerAddParam, assessCreation),
  layerCopy: ({ params }) => askEachDevice(params, assessCopies),
  layerWindow: ({ params }) => askEachDevice(params, assessWindows),
  layerSource: ({ data }) => askEachDevice(data, assessSources),
};

async function answer({ action, payload }: ResourceAssessMessage['payload']): Promise<unknown> {
  const find = Object.hasOwn(ANSWERS, action) ? ANSWERS[action as keyof Questions] : undefined;
  if (!find || !isRecord(payload)) throw new Error(`no such assessment: ${action}`);
  return find(payload as never);
}

/**
 * Answers the command worker, which loads no assessment plug-ins, whether the layers of a desk key fit. An answer
 * without a result is a failure, and the key then changes nothing. Gives the function that ends this.
 */
export const serveAssessments = (bridge: ConsoleWorkerBridge) =>
  bridge.listen((message) => {
    if (message.type !== WorkerMessageType.ResourceAssess) return;
    const { requestId } = message.payload;
    const post = (result?: unknown) =>
      bridge.post({ type: WorkerMessageType.RESOURCE_ASSESS_RESPONSE, payload: { requestId, result } });
    answer(message.payload).then(post, (error) => {
      businessLogger.error('[资源评估插件][WorkerBridge] 评估失败', { ...message.payload, error });
      post();
    });
  });
