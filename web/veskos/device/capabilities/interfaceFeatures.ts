import { InterfaceType } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { Description, DeviceXmlReader } from '../utils/xml/readers';

interface BlankCheckQuestion<Kind extends PropertyKey> {
  consume: Description;
  /** Whether the device can check for a blank picture although its description does not say so. */
  isFyrn2DS?: boolean;
  /** The value under which the description lists each kind of source. */
  mapParams: Readonly<Partial<Record<Kind, number>>>;
  type: Kind;
}

export function getCheckBlankSupport<Kind extends PropertyKey>(question: BlankCheckQuestion<Kind>) {
  const { consume, isFyrn2DS, mapParams, type } = question;
  const check = consume?.feature()?.child('Features.CheckBlank');
  const isListed = check?.numbers('Enum').some((value) => value === mapParams[type]);
  if (!check || !isListed || !(isFyrn2DS || check.supports())) return { isSupport: false, limitValue: 0 };
  return { isSupport: true, limitValue: check.number('Value') ?? 0 };
}

/**
 * Whether a connector can choose for which fibres it sends. A record without the mode says nothing else: devices leave
 * out the usual one, which is 0.
 */
export const isOptSendModeSupported = ({ type }: Pick<InterfaceRecord, 'type'>): boolean => type === InterfaceType.OPT;

export function isAdvancedTimingClosable(question: {
  consume: Description;
  subcardModelId: number;
  type: InterfaceType;
}): boolean {
  const { consume, subcardModelId, type } = question;
  return consume?.subcard(subcardModelId)?.connectorType(type)?.supports('CloseAdvancedTiming') ?? false;
}

/**
 * Finds the ranges of an interface's picture settings in the description. The `Type` of each entry there is a bit mask
 * of the interface categories that the entry is for.
 */
export function getImageQualityInterface(
  description: Description,
  { modelId, auxiliaryInfo }: Pick<InterfaceRecord, 'modelId' | 'auxiliaryInfo'>,
): DeviceXmlReader | undefined {
  const { type, interfaceType: category } = auxiliaryInfo.connectorInfo;
  const entries = description?.subcard(modelId)?.connectorType(type)?.list('ImageQuality.Interface');
  return entries?.find((entry) => ((entry.number('Type') ?? 0) & category) === category);
}
