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
  // The desk has to hear that a key came up and that its levers are free, so the page sends these until they are taken.
  | `PUT vexhub/video-station/${'key/action' | 'key/response-state' | 'midi/bar-state' | 'bar-calibration'}`
  | 'POST vexhub/video-station/midi/binding'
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
