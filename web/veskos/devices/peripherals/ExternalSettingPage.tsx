export function ExternalSettingPage() {
  return null;
}
