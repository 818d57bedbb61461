import { isRecord } from '../../../common/isRecord';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { reportLogger } from '../../foundation/logging/logger';
import type { PageReport } from '../../foundation/types/pageReport';
import { rereadBindings, toPcBinding } from '../project/smallDevices';
import type { ServiceReportHandlers } from './reportBus';

/**
 * Reads which small console a report is about and which partner that console is bound to. An empty `partner` means that
 * it is bound to none. Some consoles then leave the field out. Such a report is not trusted, but has the console asked.
 */
function readBinding(subject: string, body: unknown, ownField: string, partnerField: string) {
  const refuse = (reason: string, details: object) =>
    reportLogger.warn(`${subject}上报数据格式错误：${reason}`, details);
  if (!isRecord(body)) return void refuse('protocolData 不是对象', { dataType: typeof body });
  const [sn, partner] = [body[ownField], body[partnerField]];
  if (!sn || typeof sn !== 'string') return void refuse(`缺少 ${ownField} 字段`, { [partnerField]: partner });
  if (partner === undefined) {
    refuse(`缺少 ${partnerField} 字段`, { [ownField]: sn });
    void rereadBindings(sn);
    return;
  }
  return { sn, partner: typeof partner === 'string' ? partner : '' };
}

export const miniBindingReportHandlers: ServiceReportHandlers = {
  [Tag.miniBindingReportTag]({ protocolData }: PageReport) {
    const binding = readBinding('PC与MINI绑定关系', protocolData, 'sn', 'uuid');
    if (!binding) return;
    const { sn, partner: uuid } = binding;
    OrlanMiniControlModel.getState().setMiniBindingConfig(sn, { pcBinding: toPcBinding(sn, uuid) });
  },
  [Tag.miniSwitcherBindingTag]({ protocolData }: PageReport) {
    const binding = readBinding('Mini与切换器绑定关系', protocolData, 'videoStationSn', 'deviceSn');
    if (!binding) return;
    const switcherBinding = { videoStationSn: binding.sn, deviceSn: binding.partner };
    OrlanMiniControlModel.getState().setMiniBindingConfig(binding.sn, { switcherBinding });
  },
};
