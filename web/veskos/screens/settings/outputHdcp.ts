import { joinAnswers } from '../../api/changes/confirmChange';
import { failedReply } from '../../api/client/serviceReply';
import { putScreenHdcp } from '../../api/endpoints/screenOutput';
import { getHdcpOptions } from '../../device/capabilities/hdcpOptions';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { section } from '../../device/settings/section';
import { findInterface } from '../../device/timing/connectorLabel';
import { HdcpMode } from '../../foundation/enums/colour';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceScreenList, readDeviceXml } from '../../foundation/stores/readDeviceSections';

export const listHdcpOptions = ({ sn, type, auxiliaryInfo }: DeviceInterface) =>
  getHdcpOptions(readDeviceXml(sn), type, auxiliaryInfo.connectorInfo.interfaceType);

/**
 * The protection of a screen's picture. A screen sets it for all its connectors of one type, so the things of a section
 * are the outputs of one type.
 */
export const outputHdcpSection = section({
  titleId: 'device-interface-hdcp-output',
  setting: interfaceSetting('hdcp', {
    async send(entries, { sn }) {
      const wishes = entries.flatMap(({ interfaceId, hdcp }) => {
        const screen = readDeviceScreenList(sn).find(({ mosaic }) =>
          mosaic.outputs.some((output) => output.interfaceId === interfaceId),
        );
        const connectorType = findInterface(sn, interfaceId)?.type;
        return screen ? { guid: screen.guid, body: { screenId: screen.screenId, hdcp, connectorType } } : [];
      });
      // One request serves all outputs of a screen that have the same type.
      const names = wishes.map(({ guid, body }) => `${guid} ${body.connectorType}`);
      const [first, ...others] = wishes
        .filter((_, at) => names.indexOf(names[at] ?? '') === at)
        .map(({ guid, body }) => putScreenHdcp([body], { sn, screenGuid: guid }));
      return first ? joinAnswers(first, others) : failedReply('the output belongs to no screen');
    },
  }),
  fields: [
    {
      kind: 'select',
      path: 'preset',
      labelId: 'device-interface-hdcp-name',
      standIn: ({ enable, preset }) => (enable ? preset : HdcpMode.off),
      options: (record) =>
        listHdcpOptions(record).map(({ key, label }) => ({
          value: key,
          labelId: (label ?? 'input-hdcp-close') as MessageId,
        })),
      complete: (hdcp) => ({ ...hdcp, enable: hdcp.preset === HdcpMode.off ? OnOff.off : OnOff.on }),
    },
  ],
});
