import type { EndpointName } from './index';

/** Requests that change nothing, though they are no GET. */
type Question =
  | `${string}/assess/${string}`
  | `${string}/query/${string}`
  | `${string}timing-check`
  | 'POST interface/depth-rectify'
  | 'POST interface/thumbtiming-2-timing'
  | 'POST system/auth/login'
  | 'PUT layers/layer-preset/apply-access'
  | 'PUT screen/resource-layer';

/** The changes whose answers need no confirming, each group with its reason. */
type Unconfirmed =
  // These switch what is on air. The page follows the devices until they show it, whatever was answered.
  | `POST vexhub/screen/${'cut' | 'take' | 'tbar' | 'freeze' | 'ftb' | 'pgm-edit'}`
  | 'POST vexhub/preset/apply'
  // Whoever does this goes down, and so may leave without an answer. Its absence tells.
  | 'PUT node/power'
  | 'POST node/factory-reset'
  | 'POST vexhub/system/factory-reset'
  | `PUT vexhub/video-station/system/${'power' | 'service' | 'ethernet'}`
  // These begin a task, and reports tell how it goes on and ends.
  | 'POST node/selfcheck'
  | 'POST vexhub/device/upgrade'
  | 'POST vexhub/device/upgrade-subcard/stream'
  | 'POST vexhub/cabinet/upgrade'
  | 'POST vexhub/plugin/power'
  | 'POST vexhub/plugin/upgrade'
  | 'POST plugin/upgrade/cancel'
  | 'POST vexhub/project/import'
  | 'PUT cabinet/bcp/upgrade'
  | 'PUT cabinet/config'
  | 'PUT cabinet/restart'
  | 'PUT picture/import'
  | 'PUT vexhub/logexport/stream'
  // These write files, which a second try replaces.
  | 'POST vexhub/project/export'
  | 'POST vexhub/video-station/key/custom/export'
  | 'POST vexhub/video-station/key/image/import'
  | 'PUT vexhub/software-log'
  // Other consoles get the files, and nobody here can ask them.
  | 'POST vexhub/video-station/key/custom/configShare'
  // This plays once, and the page shows nothing else of it than the time that it takes.
  | 'PUT layers/key-frame/play'
  // A key that was pressed once may not act twice. Its release is sent until somebody has heard it.
  | 'PUT vexhub/video-station/key/action'
  | 'POST device/central-cmd-apply'
  // The page sends these until they are taken.
  | 'PUT vexhub/video-station/key/response-state'
  | 'PUT vexhub/video-station/midi/bar-state'
  | 'PUT vexhub/video-station/bar-calibration'
  | 'POST vexhub/video-station/midi/binding'
  // Its function gives the answer in a form of its own.
  | 'PUT screen/topology/import-confirm'
  // The tests of the factory judge what they see, and are run again.
  | `POST node/${'factory-test' | 'lcd-test' | 'linkio-test' | 'toolingtest/net/operate'}`
  | 'PUT vexhub/video-station/agingtest/notify'
  | 'PUT vexhub/video-station/system/mvr-src-switch';

/** The changes whose answers only `confirmChange` and the settings may open. */
export type ChangeName = Exclude<EndpointName, `GET ${string}` | Question | Unconfirmed>;

/** The changes that name layers by their ids. */
export type LayerChangeName = Exclude<
  Extract<ChangeName, `PUT layers/${string}`>,
  `PUT layers/template${'' | '/create'}`
>;
