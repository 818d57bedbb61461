export function PtzCameraListView() {
  return null;
}
