import type { SCREEN_OUTPUT_ENDPOINTS } from '../../../web/veskos/api/contract/screens/output';
import { ColorGamut, DynamicRangeMode, HdcpMode } from '../../../web/veskos/foundation/enums/colour';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { Handlers } from '../handler';
import { requireCarried } from '../interfaces/bandwidth';
import { factoryHdr } from '../interfaces/factorySettings';
import { findInterface } from '../interfaces/lookups';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { setGenlock } from '../nodes/genlock';
import { requireGalleryReady } from '../pictures/gallery';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { withChanges } from '../withChanges';
import { getScreen, getWritableShares, type Share } from './lookups';
import { setScreenTiming } from './outputTiming';
import { reportScreenList, reportScreens } from './screenRecords';

interface Addressed extends Step {
  device: DeviceState;
  headers: { guid?: string };
}

/** How a changed setting gets known: by its report, and on those outputs that have it too. */
interface Echo {
  tag: DeviceReportTag;
  tell(screen: DeviceScreenInfo): object;
  onOutputs?(screen: DeviceScreenInfo): Partial<InterfaceRecord>;
  /** The type of outputs that are meant, where it is only one. */
  connectorType?: number;
}

const COLOUR: Echo = {
  tag: DeviceReportTag.screenColorTag,
  tell: ({ colorSpace, colorDepth, colorGamut, dynamicRange, hdr }) => ({
    colorSpace,
    colorDepth,
    colorGamut,
    dynamicRange,
    hdr,
  }),
};

const colourOnOutputs = (onOutputs: Echo['onOutputs']): Echo => ({ ...COLOUR, onOutputs });
const HDR = colourOnOutputs(({ hdr }) => ({ hdr }));

export const outputHandlers: Handlers<typeof SCREEN_OUTPUT_ENDPOINTS> = {
  'PUT screen/thumb-timing': (step) =>
    step.body.flatMap(({ screenId, thumbTiming }) =>
      setScreenTiming(step, addressedShares(step, screenId), thumbTiming),
    ),

  'PUT screen/test-pattern'(step) {
    for (const { device } of step.body.flatMap(({ screenId }) => addressedShares(step, screenId))) {
      requireGalleryReady(device);
    }
    setEach(step, (screen, { testPattern }) => merge(screen.testPattern, testPattern), {
      tag: DeviceReportTag.screenTestPatternTag,
      tell: ({ testPattern }) => ({ testPattern }),
    });
  },

  'PUT screen/image-quality'(step) {
    const shares = getWritableShares(step.state, [step.headers.guid || refuse('the header guid is missing')]);
    setAll(step, shares, (screen) => merge(screen.imageQuality, step.body), {
      tag: DeviceReportTag.screenImageQualityTag,
      tell: ({ imageQuality }) => ({ imageQuality }),
    });
  },

  'PUT screen/color-depth': (step) =>
    setEach(
      step,
      (screen, { colorDepth: { preset } }) => merge(screen.colorDepth, { preset, actual: preset }),
      colourOnOutputs(({ colorDepth }) => ({ colorDepth })),
    ),
  'PUT screen/color-space': (step) =>
    setEach(
      step,
      (screen, { colorSpace: { preset } }) => merge(screen.colorSpace, { preset, actual: preset }),
      colourOnOutputs(({ colorSpace }) => ({ colorSpace })),
    ),
  'PUT screen/color-gamut': (step) =>
    setEach(
      step,
      (screen, { colorGamut: { preset } }) =>
        merge(screen.colorGamut, { preset, actual: preset === ColorGamut.fromInput ? ColorGamut.Rec709 : preset }),
      colourOnOutputs(({ colorGamut }) => ({ colorGamut })),
    ),
  'PUT screen/color-dynamic-range': (step) =>
    setEach(
      step,
      (screen, { colorDynamicRange: { preset } }) =>
        merge(screen.dynamicRange, {
          preset,
          actual: preset === DynamicRangeMode.fromInput ? DynamicRangeMode.SDR : preset,
        }),
      colourOnOutputs(({ dynamicRange }) => ({ colorDynamicRange: dynamicRange })),
    ),
  'PUT screen/hdr': (step) => setEach(step, (screen, { hdr }) => merge(screen.hdr, hdr), HDR),
  'PUT screen/reset/hdr': (step) => setEach(step, (screen) => Object.assign(screen, { hdr: factoryHdr() }), HDR),

  'PUT screen/hdcp'(step) {
    for (const { screenId, hdcp, connectorType } of step.body) {
      const { enable, preset } = hdcp;
      const actual = enable ? preset : HdcpMode.off;
      setAll(step, addressedShares(step, screenId), (screen) => merge(screen.hdcp, { enable, preset, actual }), {
        tag: DeviceReportTag.screenHdcpTag,
        tell: (screen) => ({ hdcp: screen.hdcp }),
        onOutputs: (screen) => ({ hdcp: screen.hdcp }),
        connectorType,
      });
    }
  },

  'PUT screen/three-d': (step) =>
    setEach(step, (screen, { screenId: _screenId, ...threeD }) => merge(screen.threeD, threeD), {
      tag: DeviceReportTag.screenThreeDTag,
      tell: ({ threeD }) => threeD,
    }),

  'PUT screen/background-color'(step) {
    for (const { screenId, backgroundColor } of step.body)
      getScreen(step.device, screenId).backgroundColor = backgroundColor;
    reportScreenList(step, step.device);
  },
  'PUT screen/interface-location'(step) {
    setEach(step, (screen, { enable }) => merge(screen.interfaceLocation, { enable }));
    // This setting has no report of its own.
    const shares = step.body.flatMap(({ screenId }) => addressedShares(step, screenId));
    for (const device of new Set(shares.map((share) => share.device))) reportScreenList(step, device);
  },
  'PUT screen/genlock': (step) => setGenlock(step, step.device, step.body.genlock),
};

/** The screens that a request means. With the header `guid` these are the parts of a screen on all its devices. */
function addressedShares({ state, device, headers: { guid } }: Addressed, screenId: number): Share[] {
  if (!guid) return [{ device, screens: [getScreen(device, screenId)] }];
  const shares = getWritableShares(state, [guid]);
  const isItsId = shares.some(({ screens }) => screens.some((screen) => screen.screenId === screenId));
  return isItsId ? shares : refuse(`${screenId} is no id of screen ${guid}`);
}

function setEach<Entry extends { screenId: number }>(
  step: Addressed & { body: Entry[] },
  write: (screen: DeviceScreenInfo, entry: Entry) => void,
  echo?: Echo,
): void {
  for (const entry of step.body)
    setAll(step, addressedShares(step, entry.screenId), (screen) => write(screen, entry), echo);
}

function setAll(step: Step, shares: Share[], write: (screen: DeviceScreenInfo) => void, echo?: Echo): void {
  for (const { device, screens } of shares) {
    for (const screen of screens) write(screen);
    if (!echo) continue;
    reportScreens(step, device, echo.tag, screens, echo.tell);
    if (!echo.onOutputs) continue;
    for (const screen of screens) {
      for (const { interfaceId } of screen.mosaic.outputs) {
        const record = findInterface(device, interfaceId);
        if (!record || (echo.connectorType ?? record.type) !== record.type) continue;
        Object.assign(record, snapshot(echo.onOutputs(screen)));
        requireCarried(record, { timing: record.presetTiming });
      }
    }
    reportInterfaces(step, device);
  }
}

function merge<Target extends object>(target: Target, change: Partial<Target>): void {
  Object.assign(target, withChanges(target, snapshot(change)));
}
