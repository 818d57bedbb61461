/*
 * Builds the state that the simulated desk starts with. seedDeskService makes the sections of the
 * service, and seedDesk those of a single device, which are empty unless it is a small console.
 * Both get their keys and levers from createDesk, which adds a default configuration for each
 * model it is given. resetConsole also calls seedDeskService for a factory reset, so a change to
 * these values changes what a reset restores.
 */
import { MAX_CUSTOM_CONFIG_COUNT } from '../../../web/veskos/api/contract/desk/keyConfigs';
import {
  NetworkPortMode,
  TimecodePlayState,
  TimecodeRate,
  TimecodeSourceKind,
} from '../../../web/veskos/foundation/enums/consoleSettings';
import {
  BarSendState,
  CalibrationSensitivity,
  ConsoleDeviceModel,
  LeverDirection,
} from '../../../web/veskos/foundation/enums/deskConfig';
import { ModelId } from '../../../web/veskos/foundation/enums/device';
import {
  KvmRoamingState,
  KvmSource,
  MediaServerType,
  PtzProtocolType,
  PtzSignalStatus,
} from '../../../web/veskos/foundation/enums/peripherals';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { PtzSignalRecord } from '../../../web/veskos/foundation/types/peripherals';
import type { Files } from '../machine';
import type { NodeSections } from '../nodes/sections';
import { FOREIGN_DESK_SN } from '../nodes/seed';
import { VISCA_PORT } from './cameras';
import { createCompanionLayout } from './companionLayout';
import { addConfig } from './configs';
import { DEFAULT_PORTS } from './consoleNetwork';
import { createDefaultLayout } from './defaultLayouts';
import { createDefaultLights } from './defaultLights';
import { createMediaServer } from './mediaServers';
import type { Desk, DeskSections, DeskServiceSections } from './sections';
import { seedSmartScreen } from './seedSmartScreen';
import { createTourLayout } from './tourLayout';

/** The T-bar and eight faders. */
const LEVER_COUNT = 9;
const OTHER_COMPUTER = 'another-computer';
/**
 * The usual RTSP port.
 */
const STREAM_PORT = 554;
const CAMERA_SPEED = 7;
/**
 * The values of a numeric enum also include its member names as strings, so only the numbers are
 * kept.
 */
const ALL_MODELS = Object.values(ConsoleDeviceModel).filter((model) => typeof model === 'number');

/**
 * A device of another model gets neither section, and getMiniBinding refuses it for that reason.
 * The console with FOREIGN_DESK_SN starts out bound to OTHER_COMPUTER, so requireBoundClient turns
 * away a client with a different uuid.
 */
export function seedDesk({ baseInfo }: NodeSections): DeskSections {
  if (baseInfo.modelId !== ModelId.OrlanMini) return {};
  const uuid = baseInfo.sn === FOREIGN_DESK_SN ? OTHER_COMPUTER : '';
  return { desk: createDesk([ConsoleDeviceModel.orlanmini]), miniBinding: { uuid, switcherSn: '' } };
}

/**
 * As many names as a console may have configurations, counted from "Tour 1", for a console in the
 * network that is already full.
 */
const listFullNames = () => Array.from({ length: MAX_CUSTOM_CONFIG_COUNT }, (_, at) => `Tour ${at + 1}`);

/**
 * After a reset resetConsole takes over everything from here except desk and otherConsoles. The
 * default ports are cloned, so that changed network settings do not reach the shared constant and
 * the next reset finds it unaltered.
 */
export const seedDeskService = (files: Files): DeskServiceSections => ({
  desk: withOwnLayouts(createDesk(ALL_MODELS), files),
  otherConsoles: [
    { deviceIp: '192.168.0.21', consoleModel: ConsoleDeviceModel.orlan, configNames: [] },
    { deviceIp: '192.168.0.22', consoleModel: ConsoleDeviceModel.pc, configNames: [] },
    { deviceIp: '192.168.0.23', consoleModel: ConsoleDeviceModel.pc, configNames: listFullNames() },
    // This console is found, but takes nothing.
    { deviceIp: '192.168.0.24', consoleModel: ConsoleDeviceModel.pc, configNames: [], isOffline: true },
  ],
  consoleSystem: {
    ethernet: { mode: NetworkPortMode.independent, infos: structuredClone(DEFAULT_PORTS) },
    clock: { offsetMs: 0, timeZone: 'UTC', ntp: { enable: OnOff.off, server: '' } },
    keySkinId: 1,
    keyMode: 0,
    services: {},
  },
  lights: createDefaultLights(),
  timecode: {
    selectedSource: TimecodeSourceKind.GEN,
    state: TimecodePlayState.PAUSE,
    captureTime: '',
    startTime: '00:00:00:00',
    endTime: '02:00:00:00',
    userBit: '',
    fps: TimecodeRate.fps25,
    isFrameDisplay: OnOff.on,
    isKeepOutput: OnOff.off,
    positionMs: 0,
    sinceMs: 0,
    signals: {},
    revision: 0,
  },
  ...seedSmartScreen(files),
  cameras: [createCamera(1, 'Stage wide', '192.168.0.31'), createCamera(2, 'Lectern', '192.168.0.32')],
  mediaServers: [
    createMediaServer(1, 'Playback main', MediaServerType.media, ['Walk-in loop', 'Opening film', 'Awards', '']),
    createMediaServer(2, 'Sound cues', MediaServerType.audio, ['Fanfare', 'Walk-out music']),
  ],
  cueKeys: [],
  kvm: {
    roaming: KvmRoamingState.CLOSE,
    presets: [
      {
        id: 1,
        name: 'Playback desk',
        active: OnOff.on,
        source: KvmSource.HIMIIN,
        mainScreenIndex: 1,
        mediaScreens: [{ presetID: 1, screenIndex: 1, screenWidth: 1920, screenHeight: 1080 }],
      },
    ],
  },
});

/** Adds the layouts that operators have made: one for the desk that a computer shows, and one for a larger console. */
function withOwnLayouts(desk: Desk, files: Files): Desk {
  // createDesk has already added the default layouts of all models, so these two come after them.
  addConfig(desk, ConsoleDeviceModel.skelda, 'Tour', createTourLayout(ConsoleDeviceModel.skelda, files));
  addConfig(desk, ConsoleDeviceModel.orlanpro, 'Companion', createCompanionLayout(ConsoleDeviceModel.orlanpro));
  return desk;
}

/** Makes a desk without objects on its keys: the console places them in the default habit by itself. */
function createDesk(models: ConsoleDeviceModel[]): Desk {
  // The desk must exist before addConfig can put configurations into it. Levers are numbered from
  // 0, the T-bar, to 8, the last fader. That fader reads 8 per cent short: readPercent gives 92
  // for it at 100 and 46 at 50, until calibration ends that.
  const desk: Desk = {
    lastId: 0,
    configs: [],
    habits: [],
    keyPositions: [],
    businessSnapshot: {},
    keyResponse: OnOff.on,
    midiBindings: [],
    levers: Array.from({ length: LEVER_COUNT }, (_, index) => ({
      index,
      percent: 0,
      direction: LeverDirection.up,
      tolerance: CalibrationSensitivity.midding,
      // The last fader has not been calibrated since it left the factory.
      readsShortBy: index === LEVER_COUNT - 1 ? 8 : 0,
    })),
    barSendState: BarSendState.need,
  };
  // A small console gets one default configuration here, the service one for each model in
  // ALL_MODELS.
  for (const model of models) addConfig(desk, model, 'Default', createDefaultLayout(model));
  return desk;
}

/**
 * The stream address is put together from the same ip and port that the record holds in ip and
 * portStream, so the three agree.
 */
const createCamera = (signalId: number, name: string, ip: string): PtzSignalRecord => ({
  signalId,
  name,
  protocolType: PtzProtocolType.Visca,
  ip,
  port: VISCA_PORT,
  account: '',
  password: '',
  portStream: STREAM_PORT,
  addrStream: `rtsp://${ip}:${STREAM_PORT}/`,
  speed: CAMERA_SPEED,
  status: PtzSignalStatus.online,
});
