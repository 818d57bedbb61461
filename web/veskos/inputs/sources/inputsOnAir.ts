import { nameConnector } from '../../device/timing/connectorLabel';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { askOperator } from '../../foundation/ui/askOperator';
import { isInputShownIn } from './sourceUse';

type Input = Pick<InterfaceRecord, 'interfaceId' | 'crops' | 'general'> & { sn: string };

/** The names of those inputs that the audience sees. */
export const listInputsOnAir = (inputs: readonly Input[]): string[] =>
  inputs
    .filter((input) =>
      isInputShownIn(
        RegionFlag.PGM,
        input,
        readDeviceLayerList(input.sn),
        readDeviceInterfaceList(input.sn),
        readDeviceLiveBkgSourceList(input.sn),
      ),
    )
    .map(({ sn, interfaceId, general }) => general.name || nameConnector(sn, interfaceId));

/** Asks before a change that interrupts or replaces the picture of inputs. Those that nobody sees need no question. */
export async function mayReplacePicture(titleId: MessageId, inputs: readonly Input[]): Promise<boolean> {
  const names = listInputsOnAir(inputs);
  if (names.length === 0) return true;
  const question = formatMessage({ id: 'mosaic-merged-source-save-on-air' });
  return askOperator({ title: formatMessage({ id: titleId }), question, names });
}
