export function LightSettingsView() {
  return null;
}
