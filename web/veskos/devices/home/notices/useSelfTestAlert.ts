import { useContext, useEffect } from 'react';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { listenToReports, type SignedReport } from '../../../device/reports/reportBus';
import { ROUTES } from '../../../foundation/config/routes';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { formatMessage } from '../../../foundation/messages/lookup';
import { AlertMessageKey, useAlertStore } from '../../../foundation/stores/alerts';
import { createAtom } from '../../../foundation/stores/atom';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import type { SelfCheckInfo } from '../../../foundation/types/deviceMaintenance';
import { listFailedChecks } from '../condition/cardStates';

const msgKey = AlertMessageKey.DevicePowerOnSelfCheckAlert;

/** The devices whose self-test has found faults that the operator has not put away. @owner page */
export const selfTestAlertsAtom = createAtom<readonly string[]>('self-test-alerts', []);

const clearFlag = (sn: string) => selfTestAlertsAtom.set(selfTestAlertsAtom.get().filter((other) => other !== sn));

/** Marks a device that reports faults. Returns a function that stops this. */
export const flagFailedSelfTests = () =>
  listenToReports({
    [DeviceReportTag.selfCheckTag]({ protocolHeader: { sn }, protocolData }: SignedReport<SelfCheckInfo>) {
      const sections = (protocolData.parts ?? []).flatMap(({ section }) => section ?? []);
      if (!sections.some(({ state }) => state === SelfTestState.abnormal)) return;
      clearFlag(sn);
      selfTestAlertsAtom.set([...selfTestAlertsAtom.get(), sn]);
    },
  });

/** Warns of the faults that the entered device has found in itself. `showDetails` opens the table of them. */
export function useSelfTestAlert(showDetails: (sn: string) => void): void {
  const { locale } = useContext(LocaleContext);
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const isFlagged = useAtomValue(selfTestAlertsAtom).includes(sn ?? '');
  // A device that has just started is read anew. Until its result is there, nobody knows whether it has faults.
  const hasFaults = useDeviceValue(
    sn,
    DeviceStoreKey.selfCheckInfo,
    (check) => check && listFailedChecks(check).length > 0,
  );
  useEffect(() => flagFailedSelfTests(), []);

  useEffect(() => {
    if (!sn || !isFlagged || hasFaults === undefined) return undefined;
    if (!hasFaults) {
      clearFlag(sn);
      return undefined;
    }
    useAlertStore.getState().updataAlertList({
      msgKey,
      id: `${sn}-${msgKey}`,
      showPage: [ROUTES.device],
      data: {
        type: 'info',
        message: formatMessage({ id: 'power-on-self-test-tip' }),
        onClose: () => clearFlag(sn),
        action: { textId: 'self-test-view-details', run: () => showDetails(sn) },
      },
    });
    return () => useAlertStore.getState().spliceAlertList({ id: `${sn}-${msgKey}` });
    // The language is a dependency because the text follows it.
  }, [sn, isFlagged, hasFaults, locale, showDetails]);
}
