// Pages make their login boxes by script, some time after they have arrived.
function run(site, name, text, tries = 40) {
  if (!('.' + location.hostname).endsWith('.' + site)) return;
  const box = document.getElementById(name) || document.getElementsByName(name)[0];
  if (!box) return tries && setTimeout(run, 500, site, name, text, tries - 1);
  if (box.value) return;
  box.value = text;
  for (const type of ['input', 'keyup', 'change']) {
    box.dispatchEvent(new Event(type, {bubbles: true}));
  }
}
