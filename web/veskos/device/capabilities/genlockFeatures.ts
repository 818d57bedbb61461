import { ModelId } from '../../foundation/enums/device';
import { memberName } from '../../foundation/enums/memberName';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { GENLOCK_OPTION_SETS, type GenlockOptionSet } from '../../foundation/tables/genlockOptions';
import type { Description } from '../utils/xml/readers';

/** Gives what a device offers for its genlock. An element without a flag of its own is there to say yes. */
export function getGenlockFeatureSupport(description: Description) {
  const feature = description?.feature()?.child('Features.Genlock');
  const offers = (name: string) => {
    const element = feature?.child(name);
    return element !== undefined && (element.number('Support') ?? 1) !== 0;
  };
  return { internalFrame: offers('InternalFrame'), genlockOut: offers('GenlockOut') };
}

/** Finds what the models of a device's kind can follow. */
export const findOptionSet = (modelId: ModelId | undefined): GenlockOptionSet | undefined =>
  modelId === undefined
    ? undefined
    : GENLOCK_OPTION_SETS.find(({ deviceList }) => deviceList.includes(memberName(ModelId, modelId) ?? ''));

/** Lists what a device can follow: the sources of its kind, without a rate of its own where it offers none. */
export function listGenlockOptions(
  modelId: ModelId | undefined,
  description: Description,
): GenlockOptionSet['optionList'] {
  const { internalFrame, internalSync } = GenlockSourceKind;
  const offersOwnRate = getGenlockFeatureSupport(description).internalFrame;
  const options = findOptionSet(modelId)?.optionList ?? [];
  return options.filter(({ val }) => offersOwnRate || (val !== internalFrame && val !== internalSync));
}
