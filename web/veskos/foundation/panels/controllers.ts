/*
 * Defines the controller classes through which other code drives panels and their forms. Each type
 * argument gives the signatures, which are gone at run time, so the names are passed again as
 * strings to create the forwarding functions. A name left out of that list still compiles, but
 * calling it then throws.
 */
import { definePanelController } from './panelController';

/** The values of a form, by field name. */
export type FormValues = Readonly<Record<string, unknown>>;

export const RealColorSpaceController = definePanelController<{
  setRealColorSpace(colorSpace: unknown): void;
}>('setRealColorSpace');

export const ThreeDController = definePanelController<{
  setThreeD(values: FormValues): void;
  getThreeD(): FormValues;
}>('setThreeD', 'getThreeD');

export const CurvesController = definePanelController<{
  resetCurves(): void;
}>('resetCurves');

export const BrightnessFormController = definePanelController<{
  setBrightnessFormValues(values: FormValues): void;
}>('setBrightnessFormValues');

export const SyncGenLockController = definePanelController<{
  setSyncGenLockForm(values: FormValues): void;
}>('setSyncGenLockForm');

export const FieldsFormController = definePanelController<{
  getFieldsConfig(): FormValues;
  setFieldsConfig(config: FormValues): void;
  setFormData(values: FormValues): void;
  getFormData(): FormValues;
}>('getFieldsConfig', 'setFieldsConfig', 'setFormData', 'getFormData');
