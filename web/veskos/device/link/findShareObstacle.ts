import type { LinkMode } from '../../foundation/enums/device';
import { SignalState } from '../../foundation/enums/interface';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { getLinkModeResource, sumLinkCapacityResource } from '../capabilities/linkResources';

/** The inputs of one member, and which of them are to be shared beside those that are shared already. */
export interface ShareWish {
  sn: string;
  inputs: readonly InterfaceRecord[];
  ids: readonly number[];
}

/** Says why these inputs cannot be shared. The cables of a group carry only so much for each member, and for all. */
export function findShareObstacle(
  mode: LinkMode,
  wishes: readonly ShareWish[],
  formatMessage: FormatMessage,
): string | undefined {
  const disabled = wishes.flatMap(({ inputs, ids }) =>
    inputs.filter(({ interfaceId, state }) => ids.includes(interfaceId) && state === SignalState.disabled),
  );
  if (disabled.length > 0) {
    const interfaceNames = disabled.map(({ general }) => general.name).join(formatMessage({ id: 'common-symbol' }));
    return formatMessage({ id: 'link-disabled-inputs-tips' }, { interfaceNames });
  }
  const uses = wishes.map(({ sn, inputs, ids }) => {
    const shared = inputs.filter(({ interfaceId, linkInfo }) => linkInfo.shared || ids.includes(interfaceId));
    return { ...getLinkModeResource(sn, mode), used: sumLinkCapacityResource(sn, shared) };
  });
  const all = uses.reduce((sum, { used }) => sum + used, 0);
  const isOver = uses.some(({ used, SingleResource, TotalResource }) => used > SingleResource || all > TotalResource);
  return isOver ? formatMessage({ id: 'device-mapping-source-limit-exceeded' }) : undefined;
}
