import { Camera } from 'lucide-react';
import { useState } from 'react';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { getDeviceCaptureFlags } from '../../../device/echo/captureFlags';
import { colon } from '../../../foundation/messages/colon';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { findEditorScreen } from '../../../layers/lookups/findEditorScreen';
import { CaptureDialog } from '../../sources/gallery/CaptureDialog';
import type { ViewWindow } from '../scene/canvasScene';

/** Captures the programme of a screen as a still picture for the gallery of its device. */
export function CaptureButton({ window: { guid, name } }: { window: ViewWindow }) {
  const formatMessage = useFormatMessage();
  const [isAsking, setAsking] = useState(false);
  // The main device has outputs, and so a picture to capture. The others may only belong to the screen.
  const screen = findEditorScreen(guid);
  const share = screen?.deviceList.find(({ sn }) => sn === screen.sn);
  const isDisabled = useDeviceListStore(
    () => !share || getDeviceCaptureFlags().get(share.sn)?.captureDisabled !== false,
  );
  if (!share) return null;
  const label = `${name}${colon()}${formatMessage({ id: 'capture' })}`;
  return (
    <>
      <IconButton
        className="capture"
        size="small"
        icon={Camera}
        label={label}
        title={isDisabled ? formatMessage({ id: 'device-is-busy' }) : label}
        disabled={isDisabled}
        onClick={() => setAsking(true)}
      />
      {isAsking && (
        <CaptureDialog
          sn={share.sn}
          screen={{ screenId: share.screenInfo.screenId, name }}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}
