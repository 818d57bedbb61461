import { useContext, useMemo } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../../kit/controls/modals';
import { StateMark } from '../../../../kit/controls/smallControls';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import type { SelfCheckInfo } from '../../../foundation/types/deviceMaintenance';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../../foundation/utils/emptyValue';
import { listDiagnosticsRows } from './diagnosticsRows';
import './diagnostics.css';

const COLUMNS: readonly MessageId[] = ['device-inspection-type', 'device-inspection-value', 'device-inspection-status'];

interface DiagnosticsDialogProps {
  sn: string;
  /** The result to show in place of the device's own last one. */
  result?: SelfCheckInfo;
  onClose(): void;
}

/** The dialog with the faults that a device has found in itself. */
export function DiagnosticsDialog({ sn, result, onClose }: DiagnosticsDialogProps) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const own = useDeviceSection(sn, DeviceStoreKey.selfCheckInfo);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const check = result ?? own;
  const rows = useMemo(
    () => listDiagnosticsRows(check, cards ?? [], description, locale),
    [check, cards, description, locale],
  );
  return (
    <KitModal
      open
      centered
      mask={{ closable: false }}
      width={640}
      className="action-dialog"
      title={formatMessage({ id: 'device-inspection' })}
      footer={
        <KitButton type="primary" autoFocus onClick={onClose}>
          {formatMessage({ id: 'common-action-ok' })}
        </KitButton>
      }
      onCancel={onClose}
    >
      {check && rows.length === 0 ? (
        <StateMark tone="good">{formatMessage({ id: 'device-upgrade-self-checking-success' })}</StateMark>
      ) : (
        <table className="diagnostics">
          <thead>
            <tr>
              {COLUMNS.map((id) => (
                <th key={id}>{formatMessage({ id })}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map(({ id, name, value, state }) => {
              const isNormal = state === SelfTestState.normal;
              return (
                <tr key={id}>
                  <td>{name}</td>
                  <td className="ellipsis" title={value}>
                    {value || EMPTY_VALUE_TEXT}
                  </td>
                  <td>
                    <StateMark tone={isNormal ? 'good' : 'error'}>
                      {formatMessage({ id: isNormal ? 'normal-load' : 'abnormal-load' })}
                    </StateMark>
                  </td>
                </tr>
              );
            })}
          </tbody>
        </table>
      )}
    </KitModal>
  );
}
