import type { ChangeName } from '../../../web/veskos/api/contract/lostAnswers';
import type { CONSOLE_ACTS } from './consoleActs';
import type { DEVICE_ACTS } from './deviceActs';
import type { INPUT_ACTS } from './inputActs';
import type { LAYER_ACTS, LAYER_MOMENTS } from './layerActs';
import type { SCREEN_ACTS } from './screenActs';
import type { VIEW_ACTS } from './viewActs';
import type { WALL_ACTS } from './wallActs';

/** The changes that some test makes without its answer. */
type Tried =
  | keyof (typeof CONSOLE_ACTS &
      typeof DEVICE_ACTS &
      typeof INPUT_ACTS &
      typeof LAYER_ACTS &
      typeof SCREEN_ACTS &
      typeof VIEW_ACTS &
      typeof WALL_ACTS)
  | (typeof LAYER_MOMENTS)[keyof typeof LAYER_MOMENTS]['endpoint'];

/** The changes that no page makes yet. Whoever makes one takes it out of here, and tries it. */
type Unsent =
  | 'PUT vexhub/logexport'
  | 'POST virtual/devices/link-info'
  | 'PUT node/standby-mode'
  | 'PUT node/mode'
  | 'PUT node/interface-location'
  | 'PUT node/beacon'
  | 'PUT node/backup/screen'
  | 'POST node/sender/capacity'
  | 'POST node/bit/rate'
  | 'POST node/yuv/compatibility'
  | 'PUT node/ipc/card'
  | 'POST node/nmos'
  | 'POST node/genlock/internal-frame'
  | 'POST node/one-ctrl-multiple/sync-source'
  | 'PUT interface/hdcp'
  | 'PUT interace/mvr/aspect-ratio-lock'
  | 'POST interface/audio-source'
  | 'PUT screen/create'
  | 'PUT screen/topology/import-confirm'
  | 'PUT screen/global/swap'
  | 'POST vexhub/screen/resource-layer'
  | 'PUT vexhub/screen/painter'
  | 'PUT layers/umd'
  | 'POST preset/group/create'
  | 'POST preset/group/update'
  | 'POST preset/group/delete'
  | 'PUT system/ctrl/genlock'
  | 'POST system/ctrl/interface-source-reset'
  | 'POST vexhub/cabinet/gamma'
  | 'PUT cabinet/netport-mapping'
  | 'PUT vexhub/cabinet/solid'
  | 'POST vexhub/screen/topology-layout'
  | 'POST screen/view/general'
  | 'DELETE cabinet/bcp'
  | 'DELETE cabinet/rcfgx'
  | 'DELETE vexhub/bcp'
  | 'DELETE vexhub/rcfgx'
  | 'POST vexhub/virtual-cabinet'
  | 'PUT vexhub/virtual-cabinet'
  | 'DELETE vexhub/virtual-cabinet'
  | 'POST vexhub/correction/cabinet/coefficient/export'
  | 'POST vexhub/video-station/key/custom/configUpload'
  | 'PUT vexhub/video-station/system/fileChange'
  | 'PUT vexhub/video-station/key-mode'
  | 'PUT vexhub/media/program-play';

/** The changes that are sent once, since they begin a task or act anew each time. Nobody knows without an answer. */
type SentOnce =
  | 'PUT node/power'
  | 'POST node/factory-reset'
  | 'POST vexhub/system/factory-reset'
  | `PUT vexhub/video-station/system/${'power' | 'service' | 'ethernet'}`
  | `PUT vexhub/video-station/smartscreen/timecode/${'time' | 'capture'}`
  | 'POST node/selfcheck'
  | `POST vexhub/device/${'upgrade' | 'upgrade-subcard/stream'}`
  | 'POST vexhub/cabinet/upgrade'
  | `POST vexhub/plugin/${'power' | 'upgrade'}`
  | 'POST plugin/upgrade/cancel'
  | `POST vexhub/project/${'import' | 'export'}`
  | `PUT cabinet/${'bcp/upgrade' | 'config' | 'restart'}`
  | 'PUT picture/import'
  | 'PUT vexhub/logexport/stream'
  | 'PUT vexhub/software-log'
  | `POST vexhub/video-station/key/${'custom/export' | 'custom/configShare' | 'image/import'}`
  | 'PUT layers/key-frame/play'
  | 'PUT interface/player'
  | 'POST device/central-cmd-apply'
  | 'POST vexhub/cabinet/correction/avgcoefficient';

/** The changes that only the tests of the factory make. Those judge what they see, and are run again. */
type OfFactory = 'PUT node/subcard/connector-copy' | 'POST vexhub/layers/clear';

/** The changes whose answer is lost in a test of their own, since they need other surroundings. */
interface TriedAlone {
  'POST virtual/close': 'virtualDevices.test.ts';
  'POST interface/output-display': 'sdiMatrix.test.ts';
  'PUT layers/osd/component': 'osd.test.ts';
  'POST vexhub/video-station/key/custom/import-stream': 'deskFiles.test.ts';
  'POST video-station/data-sync': 'smallConsoles.test.ts';
  'PUT node/ethernet': 'DeskNetwork.test.tsx';
  'POST video-station/binding': 'smallDesks.test.ts';
  'POST video-station/client-binding': 'smallDesks.test.ts';
  // The worker of the desk makes these by itself.
  'POST vexhub/video-station/position/batchBinding': 'assignKeys.test.ts';
  'PUT vexhub/video-station/midi/bar-position': 'FaderMotors.test.ts';
}

/** Has the compiler name each change that stands nowhere above. */
export const FORGOTTEN: Record<
  Exclude<ChangeName, Tried | keyof TriedAlone | Unsent | SentOnce | OfFactory>,
  never
> = {};
