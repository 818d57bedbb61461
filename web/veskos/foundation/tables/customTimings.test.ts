/*
 * Guards the timing table against duplicate keys and checks the way from a model through its
 * series to a row.
 */
import { expect, test } from 'vitest';
import { ModelId } from '../enums/device';
import { ConnectorCapacity } from '../enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../enums/interface';
import { InterlaceMode } from '../enums/timing';
import { CUSTOM_TIMING_DESCRIPTORS, findCustomTimingDescriptor, getTimingSeries } from './customTimings';

test('every descriptor is found by its own key, so none hides another', () => {
  // The comparison is by identity: the lookup returns the first match, so a later row with the
  // same key would get the earlier object and land in this list.
  expect(CUSTOM_TIMING_DESCRIPTORS.filter((row) => findCustomTimingDescriptor(row) !== row)).toEqual([]);
});

test('a connector gets the limits of its series, and none where its series has no row', () => {
  const find = (modelId: ModelId) => {
    const deviceType = getTimingSeries(modelId);
    return (
      deviceType &&
      findCustomTimingDescriptor({
        deviceType,
        inputType: InterfaceCategory.Output,
        interfaceType: InterfaceType.DVI_DL,
        capacity: ConnectorCapacity.DL,
        interlaced: InterlaceMode.Interlaced,
      })
    );
  };
  expect(find(ModelId.Selm2)).toMatchObject({ customRefreshList: [50, 59.94, 60], wStep: 2, hStep: 1 });
  // KetlaPro has a series but no output rows, while Zarn1 fails earlier, without a series.
  expect([find(ModelId.KetlaPro), find(ModelId.Zarn1)]).toEqual([undefined, undefined]);
});
