import { toast } from '../../../kit/toast/toast';
import { FileOperationState } from '../../foundation/enums/cabinets';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { EndpointName } from '../contract/index';
import type { ServiceReply } from './serviceReply';

type PathOf<Name> = Name extends `${string} ${infer Path}` ? Path : never;

/**
 * The tips for requests that are refused because another operation holds the device. The refusal's message gives that
 * operation as a number, and `tips` has the text for each number.
 */
const EXCLUSION_TIP_LISTS: { paths: PathOf<EndpointName>[]; tips: Record<string, MessageId> }[] = [
  {
    paths: ['interface/internal-source/info'],
    tips: { [DeviceBusinessState.isBusy]: 'led-screen-tip-exclusion-internal-source-convert' },
  },
  {
    paths: ['vexhub/screen/cabinet-rotation'],
    tips: { [DeviceBusinessState.isBusy]: 'led-screen-tip-exclusion-cabinet-rotate' },
  },
  {
    paths: [
      'cabinet/bcp',
      'cabinet/bcp/export',
      'cabinet/bcp/upgrade',
      'cabinet/rcfgx',
      'vexhub/bcp',
      'vexhub/rcfgx',
      'vexhub/virtual-cabinet',
      'vexhub/cabinet/upgrade',
    ],
    tips: {
      [FileOperationState.delete]: 'led-screen-tip-exclusion-BCP-delete',
      [FileOperationState.import]: 'led-screen-tip-exclusion-BCP-import',
      [FileOperationState.export]: 'led-screen-tip-exclusion-BCP-export',
    },
  },
];

const explained = new WeakMap<ServiceReply, MessageId>();

/** Tells the operator which other operation holds the device. */
export function showBusyTip(path: string, reply: ServiceReply): void {
  if (reply.code !== ReplyCode.busy) return;
  const holder = Number.parseInt(String(reply.message).split('-')[1] ?? '', 10);
  const id = EXCLUSION_TIP_LISTS.find(({ paths }) => paths.some((listed) => listed === path))?.tips[holder];
  if (!id) return;
  toast.info(formatMessage({ id }));
  explained.set(reply, id);
}

/**
 * The busy tip that has explained this refusal, if there was one. Whoever tells of the refusal again uses its words: a
 * general message would only push the better one off the page.
 */
export const getBusyTip = (reply: ServiceReply) => explained.get(reply);
