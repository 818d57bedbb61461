export function BasicInfoView() {
  return null;
}
