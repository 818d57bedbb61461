import { type DeviceTarget, type ListedDevice, onlyTo, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

export const fetchInternalSourceInfo = (device?: ListedDevice) =>
  send('GET interface/internal-source/info', { target: device });

export const putInterfacePlayer = (body: Body<'PUT interface/player'>, device: ListedDevice) =>
  send('PUT interface/player', { body, target: device });

export const getInterfaceGroup = (query?: Query<'GET interface/group'>, device?: ListedDevice) =>
  send('GET interface/group', { query, target: device });

export const postInterfaceGroup = (body: Body<'POST interface/group'>, target?: DeviceTarget) =>
  send('POST interface/group', { body, target });

export const putInterfaceGroup = (body: Body<'PUT interface/group'>, target?: DeviceTarget) =>
  send('PUT interface/group', { body, target });

export const deleteInterfaceGroup = (body: Body<'DELETE interface/group'>, ...target: Target) =>
  send('DELETE interface/group', { body, ...onlyTo(...target) });

export const postInterfaceCropSource = (body: Body<'POST interface/crop-source'>, target?: DeviceTarget) =>
  send('POST interface/crop-source', { body, target });

export const putInterfaceCropSource = (body: Body<'PUT interface/crop-source'>, target?: DeviceTarget) =>
  send('PUT interface/crop-source', { body, target });

export const deleteInterfaceCropSource = (body: Body<'DELETE interface/crop-source'>, ...target: Target) =>
  send('DELETE interface/crop-source', { body, ...onlyTo(...target) });

export const putInterfaceMosaicSource = (
  body: Body<'PUT interface/mosaic-source'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/mosaic-source', { body, seq, target: device });

export const postInterfaceMosaic = (body: Body<'POST interface/mosaic'>, device?: ListedDevice) =>
  send('POST interface/mosaic', { body, target: device });

export const putInterfaceCutout = (body: Body<'PUT interface/cutout'>, seq?: number | null, device?: ListedDevice) =>
  send('PUT interface/cutout', { body, seq, target: device });

/** Picks a colour. The request always has a number, so that its report is known as an answer. */
export const putInterfaceCutoutColor = (
  body: Body<'PUT interface/cutout/color'>,
  seq?: number | null,
  device?: ListedDevice,
) => send('PUT interface/cutout/color', { body, seq: seq || 1, target: device });

export const getInterfaceLiveBkgListDetail = (device?: ListedDevice) =>
  send('GET interface/live-bkg/list-detail', { target: device });

export const postInterfaceLiveBkgCreate = (body: Body<'POST interface/live-bkg/create'>, target?: DeviceTarget) =>
  send('POST interface/live-bkg/create', { body, target });

export const postInterfaceLiveBkgUpdate = (body: Body<'POST interface/live-bkg/update'>, target?: DeviceTarget) =>
  send('POST interface/live-bkg/update', { body, target });

export const deleteInterfaceLiveBkg = (body: Body<'DELETE interface/live-bkg'>, ...target: Target) =>
  send('DELETE interface/live-bkg', { body, ...onlyTo(...target) });

export const postInterfaceLiveBkgGeneral = (body: Body<'POST interface/live-bkg/general'>, target?: DeviceTarget) =>
  send('POST interface/live-bkg/general', { body, target });
