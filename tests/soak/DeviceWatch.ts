import type { ServiceState } from '../../simulator/model/state';
import type { SimulatedService } from '../../simulator/SimulatedService';
import { isEqual } from '../../web/common/isEqual';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../web/veskos/foundation/types/layer';
import { describeDevices } from '../support/show/describeDevices';
import { sayLayer, sayMarks } from '../support/show/facts';

/** How long no request may have been open until all is sent: longer than the page holds any back. */
const QUIET_MS = 200;

/** Tells what an action has done to the devices. A mere selection is no change. */
export class DeviceWatch {
  private effects = { hasChangedShow: false, hasChangedAir: false };
  private isLookingAway = false;
  private stirredAtMs = 0;
  private readonly openRequests = new Set<object>();

  constructor(
    private readonly service: SimulatedService,
    projectId: string,
  ) {
    const describe = (state: ServiceState) => [
      describeDevices(state, projectId).held,
      Object.values(state.devices).map(({ interfaceList, swapData, pictureList, sourceBackup, layerList }) => [
        ...[interfaceList, swapData, pictureList, sourceBackup],
        layerList.map(describeLooks),
      ]),
    ];
    service.watch((state, before) => {
      if (state.devices === before.devices) return;
      this.stir();
      if (this.isLookingAway) return;
      this.effects.hasChangedShow ||= !isEqual(describe(state), describe(before));
      this.effects.hasChangedAir ||= !isEqual(describeAir(state, before), describeAir(before, before));
    });
  }

  /** What has changed since this was last asked. */
  takeEffects() {
    const { effects } = this;
    this.effects = { hasChangedShow: false, hasChangedAir: false };
    return effects;
  }

  forgetShowChange(): void {
    this.effects.hasChangedShow = false;
  }

  /** Lets something happen that does not count as the doing of the running action. */
  lookAway(happen: () => unknown): void {
    this.isLookingAway = true;
    try {
      happen();
    } finally {
      this.isLookingAway = false;
    }
  }

  noteRequest(request: object, isOpen: boolean): void {
    if (isOpen) this.openRequests.add(request);
    else if (this.openRequests.delete(request)) this.stir();
  }

  stir(): void {
    this.stirredAtMs = performance.now();
  }

  get isCalm(): boolean {
    const devices = Object.values(this.service.state.devices);
    return (
      this.openRequests.size === 0 &&
      performance.now() - this.stirredAtMs > QUIET_MS &&
      devices.every(({ baseInfo }) => baseInfo.status === DeviceBusinessState.businessFree)
    );
  }
}

/** The settings of a layer that the panel beside the canvas has. */
const describeLooks = ({ border, mask, shadow, crop, opacity, imageQuality, threeD, scale, cutout }: LayerRecord) => [
  ...[border, mask, shadow, crop, opacity],
  ...[imageQuality, threeD, scale, cutout],
];

/** Describes what the audience sees, but for the screens whose programme was open to edits. */
function describeAir(state: ServiceState, before: ServiceState) {
  return Object.entries(state.devices).flatMap(([sn, { screenList, layerList }]) => {
    const open = before.devices[sn]?.screenList.filter(({ pgmEdit }) => pgmEdit).map(({ screenId }) => screenId);
    return [
      ...screenList.map(({ freeze, ftb }) => sayMarks({ freeze, black: ftb.enable })),
      ...layerList
        .filter(({ layerIdObj: id }) => id.sceneType === RegionFlag.PGM && !open?.includes(id.attachScreenId))
        .map((layer) => sayLayer({ ...layer, source: toChosen(layer.source) })),
    ];
  });
}

/** The source as it was chosen. A device shows the backup of one that has no signal by itself. */
const toChosen = (source: LayerRecord['source']) => ({
  ...source,
  general: { ...source.general, ...source.primary },
});
