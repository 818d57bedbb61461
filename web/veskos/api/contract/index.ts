/*
 * Joins the endpoint tables of all areas into one, and derives from its type the request names and
 * what each request sends and gets back.
 */
import { DESK_ENDPOINTS } from './desk';
import type { BodyOf, DataOf, QueryOf } from './endpoint';
import { INTERFACE_ENDPOINTS } from './interfaces';
import { LAYER_ENDPOINTS } from './layers';
import { LED_ENDPOINTS } from './led';
import { NODE_ENDPOINTS } from './nodes';
import { PICTURE_ENDPOINTS } from './pictures';
import { PRESET_ENDPOINTS } from './presets';
import { SCREEN_ENDPOINTS } from './screens';
import { SYSTEM_ENDPOINTS } from './system';

/**
 * The endpoint table: every request that the device service knows. The page's requests and the simulator get their
 * types from it.
 */
export type Endpoints = typeof NODE_ENDPOINTS &
  typeof INTERFACE_ENDPOINTS &
  typeof SCREEN_ENDPOINTS &
  typeof LAYER_ENDPOINTS &
  typeof PRESET_ENDPOINTS &
  typeof PICTURE_ENDPOINTS &
  typeof SYSTEM_ENDPOINTS &
  typeof LED_ENDPOINTS &
  typeof DESK_ENDPOINTS;

/**
 * Where two tables share a key, the later spread wins, while the type would still demand both
 * entries. Keep each key in one table.
 */
export const ENDPOINTS: Endpoints = {
  ...NODE_ENDPOINTS,
  ...INTERFACE_ENDPOINTS,
  ...SCREEN_ENDPOINTS,
  ...LAYER_ENDPOINTS,
  ...PRESET_ENDPOINTS,
  ...PICTURE_ENDPOINTS,
  ...SYSTEM_ENDPOINTS,
  ...LED_ENDPOINTS,
  ...DESK_ENDPOINTS,
};

export type EndpointName = keyof Endpoints;
/**
 * `undefined` for an entry without a query schema.
 */
export type Query<Name extends EndpointName> = QueryOf<Endpoints[Name]>;
export type Body<Name extends EndpointName> = BodyOf<Endpoints[Name]>;
/**
 * `unknown` for an entry that describes no reply, so callers must narrow it first.
 */
export type Data<Name extends EndpointName> = DataOf<Endpoints[Name]>;
