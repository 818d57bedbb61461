export function DoraziSettingsView() {
  return null;
}
