import { SUBCARD_ONLINE_VALUES } from '../../../web/veskos/foundation/enums/cards';
import { refuse } from '../Refusal';
import type { DeviceState, ServiceState } from '../state';
import type { Subcard } from './sections';

export const findCard = ({ subcardList }: DeviceState, slotId: number) =>
  subcardList.find((card) => card.slotId === slotId);

export const isPresent = (card: Pick<Subcard, 'online'> | undefined) =>
  card !== undefined && SUBCARD_ONLINE_VALUES.includes(card.online);

/** The card in a slot. Another card may be there by now, which a request that names the model is not meant for. */
export function getCard(device: DeviceState, { slotId, modelId }: { slotId: number; modelId?: number }): Subcard {
  const card = findCard(device, slotId);
  const isMeant = card && isPresent(card) && (modelId ?? card.modelId) === card.modelId;
  return isMeant ? card : refuse(`no such card in slot ${slotId}`);
}

export const listSlotInterfaces = ({ interfaceList }: DeviceState, slotId: number) =>
  interfaceList.filter(({ interfaceIdObj }) => interfaceIdObj.slotId === slotId);

export const listProjectDevices = ({ devices }: ServiceState, identify: string) =>
  Object.values(devices).filter(({ baseInfo }) => baseInfo.projectInfo.identify === identify);

export const findProject = ({ projects }: ServiceState, identify: string) =>
  projects.find((project) => project.identify === identify);

export const getProject = (state: ServiceState, identify: string) =>
  findProject(state, identify) ?? refuse(`no project ${identify}`);
