import { ToastHost } from '../../../kit/toast/ToastHost';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { DeskCalibration } from '../../desk/calibration/DeskCalibration';
import { freeLevers } from '../../desk/calibration/freeLevers';
import { virtualKeyboard } from '../../desk/hardware/onScreenKeyboard';
import { getConsoleType } from '../../desk/resolveConsoleType';
import { useConsoleConfigStore } from '../../desk/stores/consoleConfigStore';
import { areLeversHeld } from '../../device/levers/heldLevers';
import { WsWorker } from '../../device/protocol/WsWorker';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { showChildPage } from '../childPage/showChildPage';
import '../../foundation/ui/sharedLook.css';

/** The page of the calibration application. It hears what the service reports of the levers, and nothing else. */
void showChildPage({
  titleId: 'common-check-management',
  start() {
    useConsoleConfigStore.setState({ consoleType: getConsoleType({ ...cfg, ...ConfigManage.getCfg() }) });
    void virtualKeyboard.setKeyboardMode();
    // If a check still holds the levers, this application died in it and never gave them back.
    if (areLeversHeld()) freeLevers();
    const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
    wsWorker.on('DATA_REPORT_CHANGE', (report) => deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report));
    wsWorker.on('CONNECTION_CHANGE', (isOpen) => serviceConnectionAtom.set({ state: isOpen ? 'connected' : 'lost' }));
  },
  Content: () => (
    <>
      <ToastHost />
      <DeskCalibration />
    </>
  ),
});
