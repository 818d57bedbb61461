// The sections of forms on this console, with texts from its dictionary and limits from the devices' descriptions.
import type { FeatureElement, Section } from '../../../kit/form/section';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { findFeature } from './findFeature';

/** Makes a section out of its table. */
export const section = <Thing, Value>(table: Section<Thing, Value, MessageId>) => table;

/** What a device says of layers of this type, at a path such as "Borders.Border". */
export const describeLayer = ({ sn, layerIdObj }: OnDevice<Pick<LayerRecord, 'layerIdObj'>>, path: string) =>
  findFeature(readDeviceXml(sn)?.layer(layerIdObj.type), path);

/** What a device says of screens of this type, at a path such as "Features.ImageQuality". */
export const describeScreen = ({ sn, type }: OnDevice<Pick<DeviceScreenInfo, 'type'>>, path: string) =>
  findFeature(readDeviceXml(sn)?.screen(type), path);

/** What the card of an interface says of connectors of this type. */
export const describeInterface = ({ sn, modelId, auxiliaryInfo }: OnDevice<InterfaceRecord>, path: string) =>
  findFeature(readDeviceXml(sn)?.subcard(modelId)?.connectorType(auxiliaryInfo.connectorInfo.type), path);

/** What a device says of itself, at a path such as "Features.Device.Genlock". */
export const describeDevice = ({ sn }: { sn: string }, path: string) => findFeature(readDeviceXml(sn)?.feature(), path);

const WITHOUT_LIMITS: FeatureElement = { child: () => undefined, number: () => undefined, numbers: () => [] };

/** Finds the state of a section whose fields read the description by themselves. They wait for it like all others. */
export const whenDescribed = ({ sn }: { sn: string }): FeatureElement | undefined =>
  readDeviceXml(sn) ? WITHOUT_LIMITS : undefined;
