import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { ASSESS_RESULT_PRECEDENCE, LayerResourceState } from '../../foundation/enums/source';

/** How long the command worker's notice of a lack of resources stays. */
export const OVER_RESOURCE_NOTICE_MS = 2000;

export interface AssessedItem {
  state?: number;
  /** The verdicts of a group, from devices that answer in groups. `state` then does not count. */
  layerResourceItem?: readonly { state: number }[] | null;
  interfaces?: readonly { interfaceId: number }[] | null;
}

type Assessed = readonly AssessedItem[] | AssessedItem | null | undefined;

export interface ResourceVerdict {
  resourceStatus: LayerResourceState;
  /** The outputs that lack resources. */
  output: number[];
}

const itemsOf = (assessed: Assessed): AssessedItem[] => [assessed ?? []].flat();

const listStates = (assessed: Assessed): number[] =>
  itemsOf(assessed).flatMap((item) => (item.layerResourceItem ?? [item]).flatMap(({ state }) => state ?? []));

/** Gives the gravest of a device's verdicts on whether its resources suffice for a change. */
export function getLayerResourceState(assessed: Assessed): LayerResourceState {
  const states = listStates(assessed);
  const gravest: number | undefined = ASSESS_RESULT_PRECEDENCE.find((state) => states.includes(state));
  return gravest ?? LayerResourceState.notOver;
}

/** Whether a live background can no longer be shown, because its source is the programme of a screen. */
export const isLiveBkgOverLimit = (assessed: Assessed): boolean =>
  listStates(assessed).includes(LayerResourceState.isLiveBKGNoOutputResourceOver);

/** Lists the outputs that lack resources. Devices may also name those of layers that fit. */
export const getOverResourceOutputIds = (assessed: Assessed) =>
  itemsOf(assessed)
    .filter((item) => getLayerResourceState(item) !== LayerResourceState.notOver)
    .flatMap(({ interfaces }) => (interfaces ?? []).map(({ interfaceId }) => interfaceId));

/**
 * Reads from a reply whether a device has the resources for a change. Without a verdict the change passes only on a
 * device that reports no resource limits, because nothing may overload on air.
 */
export function parseResourceAssessReply(reply: ServiceReply<Assessed>, hasResourceLimits = true): ResourceVerdict {
  if (isSuccess(reply)) {
    return { resourceStatus: getLayerResourceState(reply.data), output: getOverResourceOutputIds(reply.data) };
  }
  // This code means a conflict between the source and a cut or fill, not a lack of resources. The change may be sent,
  // because the device will refuse it for that reason and the operator gets the explanation.
  const passes = !hasResourceLimits || reply.code === ReplyCode.sourceAgainstCutFill;
  return { resourceStatus: passes ? LayerResourceState.notOver : LayerResourceState.isResourceOver, output: [] };
}

export const parseLayersResourceReply = (reply: ServiceReply<{ layers?: Assessed }>, hasResourceLimits?: boolean) =>
  parseResourceAssessReply(isSuccess(reply) ? { ...reply, data: reply.data?.layers } : reply, hasResourceLimits);
