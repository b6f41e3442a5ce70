#!/bin/sh
# Compiles power.as into power.ts.
set -e
cd "$(dirname "$0")"
folder=$(mktemp -d)
cp power.as "$folder/power.ts"
(cd "$folder" && npx --yes --package assemblyscript@0.28.20 asc power.ts --outFile power.wasm --optimizeLevel 3 \
  --noAssert --runtime stub --initialMemory 1 --enable simd --enable relaxed-simd --enable bulk-memory)
{
  echo '// Made from power.as by power.build.sh'
  echo "export const power = '$(base64 -w0 "$folder/power.wasm")'"
} > power.ts
rm -r "$folder"
