import type { ServiceReply } from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import { findLayer } from '../../device/layerRules/layerLookup';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import type { LayerRecord } from '../../foundation/types/layer';
import { useEditorStore } from '../layerEditorStore';
import { assessChange } from './assessDeviceLayers';
import { passesAssessment } from './passesAssessment';

type Entry<Field extends keyof LayerRecord> = { layerId: number } & Pick<LayerRecord, Field>;

interface CheckOptions<Field extends keyof LayerRecord> {
  logContext: string;
  /** Says whether the new value can need more resources. Only such changes are asked about. */
  isCostly?(next: LayerRecord[Field], old: LayerRecord[Field]): boolean;
  /** The service's own question about this kind of change. Without one the device refuses the change itself. */
  askService?(entries: Entry<Field>[], device: { sn: string }): Promise<ServiceReply<Assessment>>;
}

/** Whether a setting is switched on. Only that can need more resources. */
export const isSwitchedOn = (next: { enable: OnOff }, old: { enable: OnOff }) =>
  next.enable === OnOff.on && old.enable === OnOff.off;

const FITS: ServiceReply<Assessment> = { code: ReplyCode.success, message: '', data: [] };

/**
 * Makes the check of a setting of layers: it asks whether their device has the resources for the new values. A lack is
 * shown on the region of the screen.
 */
export const checksResources =
  <Field extends keyof LayerRecord>(
    field: Field,
    { logContext, isCostly = () => true, askService = async () => FITS }: CheckOptions<Field>,
  ) =>
  async (sn: string, entries: Entry<Field>[]): Promise<boolean> => {
    const { layerList } = useEditorStore.getState();
    const asked = entries.flatMap((entry) => {
      const layer = findLayer(layerList, { sn, layerId: entry.layerId });
      return layer && isCostly((entry as Pick<LayerRecord, Field>)[field], layer[field]) ? { entry, layer } : [];
    });
    const [first] = asked;
    if (!first) return true;
    const reply = await assessChange({
      sn,
      logContext,
      layers: asked.map(({ entry, layer }) => ({ ...layer, [field]: entry[field] })),
      askService: () =>
        askService(
          asked.map(({ entry }) => entry),
          { sn },
        ),
    });
    return passesAssessment(reply, first.layer);
  };
