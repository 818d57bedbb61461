import { OnOff } from '../../../foundation/enums/screen';
import { PictureType } from '../../../foundation/enums/source';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { getDeviceOsdLayer } from '../../../layers/osd/dropOsd';

/** Why the OSD pictures of a device cannot be used: it shows them only while its OSD is on. */
export function useOsdObstacle(sn: string, kind: PictureType): string | undefined {
  const formatMessage = useFormatMessage();
  const isOn = useEditorStore(() => kind !== PictureType.OSD || getDeviceOsdLayer(sn)?.enable === OnOff.on);
  return isOn ? undefined : formatMessage({ id: 'gallery-osd-off' });
}
