import { ToastHost } from '../../../kit/toast/ToastHost';
import { DiskDialogHost } from '../../api/files/DiskDialogHost';
import '../../foundation/ui/sharedLook.css';
import { LocalCompanionView } from './LocalCompanionView';
import { PluginManagerPage } from './PluginManagerPage';

export const isSettingsView = () => location.href.includes('companionTag=companionSetting');

/**
 * The content of both windows of the companion: the one with this computer's own page, and the manager of the devices'
 * plug-ins.
 */
export const CompanionWindow = () => (
  <>
    <ToastHost />
    {isSettingsView() ? <LocalCompanionView /> : <PluginManagerPage />}
    <DiskDialogHost />
  </>
);
