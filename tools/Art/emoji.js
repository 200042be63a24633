// node emoji.js FOLDER SIZE NAME...: icons of the set as PNG files.
const { Resvg } = require('@resvg/resvg-js');
const fs = require('fs');
const set = require('@iconify-json/fluent-emoji/icons.json');

const [, , folder, size, ...names] = process.argv;

// The set's boat floats on a blue box, which shows on every sea of another colour. Ours has a line of foam instead.
const sailboat = set.icons.sailboat;
const water = /<g filter="[^"]*"><path [^>]*d="M30 24c[^>]*><\/g>/, hull = /m8\.99 27l-3-5h21v5z/g;
if (!water.test(sailboat.body)) throw new Error('The sailboat has another shape than expected');
sailboat.body = sailboat.body.replace(hull, 'm8 25l-2-3h21v3z')
  .replace(water, '<rect x="2.4" y="24.3" width="27.2" height="1.4" rx=".7" fill="#fff" fill-opacity=".9"/>');

fs.mkdirSync(folder, { recursive: true });
for (const name of names) {
  const icon = set.icons[name] ?? set.icons[set.aliases?.[name]?.parent];
  if (!icon) throw new Error(`The icon set has no "${name}"`);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 32 32">${icon.body}</svg>`;
  fs.writeFileSync(`${folder}/${name}.png`, new Resvg(svg, { fitTo: { mode: 'width', value: +size } }).render().asPng());
}
