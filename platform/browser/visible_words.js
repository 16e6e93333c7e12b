function run() {
  return document.body ? document.body.innerText : '';
}
