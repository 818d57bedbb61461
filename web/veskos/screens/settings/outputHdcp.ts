import { isTaken } from '../../api/changes/confirmChange';
import { type ChangeReply, failedReply } from '../../api/client/serviceReply';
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
      const served = new Set<string>();
      let request: Promise<ChangeReply> = Promise.resolve(failedReply('the output belongs to no screen'));
      for (const { interfaceId, hdcp } of entries) {
        const screen = readDeviceScreenList(sn).find(({ mosaic }) =>
          mosaic.outputs.some((output) => output.interfaceId === interfaceId),
        );
        const connectorType = findInterface(sn, interfaceId)?.type;
        // One request serves all outputs of a screen that have this type.
        const name = `${screen?.guid} ${connectorType}`;
        if (!screen || served.has(name)) continue;
        served.add(name);
        const body = [{ screenId: screen.screenId, hdcp, connectorType }];
        request = putScreenHdcp(body, { sn, screenGuid: screen.guid });
        if (!(await isTaken(request))) break;
      }
      return request;
    },
  }),
  fields: [
    {
      ...{ kind: 'select', path: 'preset', labelId: 'device-interface-hdcp-name' },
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
