/** A white exclamation mark on an amber disc, for questions that need a second thought. */
export const WarningBadgeIcon = () => (
  <svg width="64" height="64" viewBox="0 0 84 84" fill="none" aria-hidden>
    <circle cx="42" cy="42.5" r="42" fill="#FFA800" />
    <rect x="37" y="19.5" width="11" height="31.7" rx="5.5" fill="white" />
    <ellipse cx="42.4" cy="61.3" rx="5.4" ry="5.2" fill="white" />
  </svg>
);
