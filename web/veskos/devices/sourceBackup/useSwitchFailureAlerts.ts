/*
 * Turns the failed backup switches that the editor store holds for one device into warnings in the
 * alert list. The hook picks the device's failures, gives each an id made of serial number, screen
 * and layer, and builds its text from the two sides of the switch. Closing a warning drops the
 * matching failures from the editor store, and the effect's cleanup clears the warnings by their
 * shared message key.
 */
import { useContext, useEffect } from 'react';
import { ROUTES } from '../../foundation/config/routes';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { formatMessage } from '../../foundation/messages/lookup';
import { AlertMatchMode, AlertMessageKey, useAlertStore } from '../../foundation/stores/alerts';
import type { FailedBackupSwitch } from '../../foundation/types/sourceBackup';
import { useEditorStore } from '../../layers/layerEditorStore';
import { dropFailedSwitches } from '../../layers/reports/hotBackupMutex';

const msgKey = AlertMessageKey.currHotBackupData;

const MAIN_SIDE = 1;
const CUT_AND_FILL = 1;
const FUNCTION_CONFLICT = 1;

/**
 * The sources are not part of the id, so two failures on the same layer of a screen share one.
 * With serial number S1, screen 2 and layer 7 it is the message key followed by _S1_2_7.
 */
const toAlertId = (sn: string, { screenInfo, layerInfo }: FailedBackupSwitch) =>
  [msgKey, sn, screenInfo.id, layerInfo.id].join('_');

function describeFailure({ originalSource, targetSource, screenInfo, layerInfo }: FailedBackupSwitch): string {
  // Only the first target is described. With an empty list, target is undefined, and the result is
  // the overrun message with the backup side's label and an empty second name.
  const [target] = targetSource;
  const nameSide = (type?: number) => formatMessage({ id: type === MAIN_SIDE ? 'main-source' : 'backup-source' });
  const nameFunction = (type?: number) =>
    type === CUT_AND_FILL ? 'cut/fill' : formatMessage({ id: 'device-attribute-cutout' });
  const sides = {
    first: nameSide(originalSource.type),
    name1: originalSource.source.name,
    second: nameSide(target?.type),
    name2: target?.source.name ?? '',
  };
  // An undefined target also leaves here, which is why target.funcType can be read below without a
  // check.
  if (target?.reason !== FUNCTION_CONFLICT) return formatMessage({ id: 'input-backup-mutex-resource-overrun' }, sides);
  return formatMessage(
    { id: 'input-backup-function-mutex' },
    {
      ...sides,
      screen: screenInfo.name,
      layer: layerInfo.name,
      func1: nameFunction(originalSource.funcType),
      func2: nameFunction(target.funcType),
    },
  );
}

/** Warns, on the page of a device, of the layers that kept its backups from taking over. */
export function useSwitchFailureAlerts(sn: string): void {
  const { locale } = useContext(LocaleContext);
  const failures = useEditorStore(
    ({ hotBackupMutexData }) => hotBackupMutexData.find(({ nodeInfo }) => nodeInfo.sn === sn)?.switchInfo,
  );

  useEffect(() => {
    for (const failure of failures ?? []) {
      const id = toAlertId(sn, failure);
      // Matching goes by id and not by object, so one close drops each failure of the device on
      // that screen and layer.
      const onClose = () => dropFailedSwitches(sn, (one) => toAlertId(sn, one) === id);
      useAlertStore.getState().updataAlertList({
        id,
        msgKey,
        showPage: [ROUTES.device],
        data: { message: describeFailure(failure), type: 'warning', onClose },
      });
    }
    // React runs this before each rerun as well as on unmount, so a failure that has left the
    // store loses its warning while the loop adds the remaining ones again.
    return () => useAlertStore.getState().spliceAlertList({ msgKey, masKeyType: AlertMatchMode.contain });
    // The language is a dependency because the text follows it.
  }, [sn, failures, locale]);
}
