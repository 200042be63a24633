// node emoji.js FOLDER SIZE NAME...: icons of the set as PNG files.
const { Resvg } = require('@resvg/resvg-js');
const fs = require('fs');
const set = require('@iconify-json/fluent-emoji/icons.json');

const [, , folder, size, ...names] = process.argv;
fs.mkdirSync(folder, { recursive: true });
for (const name of names) {
  const icon = set.icons[name] ?? set.icons[set.aliases?.[name]?.parent];
  if (!icon) throw new Error(`The icon set has no "${name}"`);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 32 32">${icon.body}</svg>`;
  fs.writeFileSync(`${folder}/${name}.png`, new Resvg(svg, { fitTo: { mode: 'width', value: +size } }).render().asPng());
}
