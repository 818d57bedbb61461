import { create } from 'zustand';
import { createSetting } from '../../../kit/form/createSetting';
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { getNodeAntiStatic, postNodeAntiStatic } from '../../api/endpoints/nodeSettings';
import { ownedBy } from '../../api/stores/owners';
import { untilAnswered } from '../../device/reread/drawnAhead';
import { type DeviceRefusal, deviceRules, findRefusal, trackOn } from '../../device/settings/deviceRules';
import { section } from '../../device/settings/section';
import type { AntiStatic } from '../../foundation/types/deviceSettings';

interface AntiStaticState {
  /** The settings by serial number and node id. */
  antiStaticConfigs: Readonly<Record<string, AntiStatic>>;
  setAntiStaticConfig(sn: string, nodeId: number, config: AntiStatic): void;
}

const toKey = (sn: string, nodeId: number) => `${sn} ${nodeId}`;

export const useAntiStaticStore = ownedBy(
  'device',
  create<AntiStaticState>((set) => ({
    antiStaticConfigs: {},
    setAntiStaticConfig: (sn, nodeId, config) =>
      set(({ antiStaticConfigs }) => ({ antiStaticConfigs: { ...antiStaticConfigs, [toKey(sn, nodeId)]: config } })),
  })),
);

export interface AntiStaticThing {
  sn: string;
  nodeId: number;
  config: AntiStatic;
}

/** Finds the setting of a device. Gives nothing before the device has told it. */
export function findAntiStatic(sn: string, nodeId: number): AntiStaticThing | undefined {
  const config = useAntiStaticStore.getState().antiStaticConfigs[toKey(sn, nodeId)];
  return config && { sn, nodeId, config };
}

export async function loadAntiStatic(sn: string, nodeId: number): Promise<ServiceReply> {
  // A reading that overtakes a change would bring the old value back.
  await untilAnswered([sn]);
  const before = findAntiStatic(sn, nodeId)?.config;
  const reply = await getNodeAntiStatic({ nodeId }, { sn });
  // What the operator has changed meanwhile is newer than the answer.
  const isNewest = findAntiStatic(sn, nodeId)?.config === before;
  if (isSuccess(reply) && reply.data && isNewest) {
    useAntiStaticStore.getState().setAntiStaticConfig(sn, nodeId, reply.data);
  }
  return reply;
}

const nameOf = ({ sn, nodeId }: AntiStaticThing) => toKey(sn, nodeId);

const antiStaticSetting = createSetting<AntiStaticThing, AntiStatic, DeviceRefusal>({
  ...deviceRules<AntiStaticThing, AntiStatic>({}, (things) =>
    things.map(({ sn, nodeId }) => loadAntiStatic(sn, nodeId)),
  ),
  read: ({ config }) => config,
  nameOf,
  receiverOf: nameOf,
  track: (thing) => trackOn(thing.sn, { key: nameOf(thing), find: () => findAntiStatic(thing.sn, thing.nodeId) }),
  draw(edits) {
    for (const { thing, value } of edits) {
      useAntiStaticStore.getState().setAntiStaticConfig(thing.sn, thing.nodeId, value);
    }
  },
  async send(_receiver, [edit], repetition) {
    if (!edit) return undefined;
    const { sn, nodeId } = edit.thing;
    return findRefusal(sn, () => postNodeAntiStatic({ nodeId, ...edit.value }, { sn }), repetition);
  },
});

export const antiStaticSection = section({
  titleId: 'device-antistatic-title',
  helpId: 'device-antistatic-title-tips',
  setting: antiStaticSetting,
  switchPath: 'enable',
  fields: [
    {
      ...{ kind: 'number', path: 'duration', labelId: 'panel-time-antistatic' },
      range: () => ({ min: 1, max: 60, step: 1 }),
      unit: { toShown: (seconds) => seconds, toStored: (seconds) => seconds, suffix: 's' },
    },
  ],
});
