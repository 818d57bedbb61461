export function KeySkinView() {
  return null;
}
